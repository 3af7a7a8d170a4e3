import { expect, it, vi } from 'vitest';
import { subscribeToBrazePushOpens } from './braze';
import { hearMarketingPush } from './marketingPushes';
import { extractPushNotificationData, extractPushNotificationDeeplink, toFcmDataStringRecord } from './pushMessages';

it('carries texts only', () => {
  expect(toFcmDataStringRecord({ a: 'text', b: 2, c: null, d: { e: 1 } })).toEqual({ a: 'text', b: '2', d: '{"e":1}' });
  expect(toFcmDataStringRecord({ a: null })).toBeUndefined();
});

it.each([
  { message: { dataStr: '{"deeplink":"vornel://home"}', deeplink: '' }, link: 'vornel://home' },
  { message: { deeplink: 'vornel://home', count: 7 }, link: 'vornel://home' },
  { message: { dataStr: 'no json' }, link: undefined },
  { message: { dataStr: '["vornel://home"]' }, link: undefined },
  { message: { count: 7, dataStr: '{"deeplink":"vornel://home"}' }, link: undefined },
  { message: 'vornel://home', link: undefined },
])('finds the link of $message', ({ message, link }) => {
  expect(extractPushNotificationDeeplink(message)).toBe(link);
});

it('keeps the outer record if the inner one is invalid', () => {
  const message = { dataStr: '["a list"]' };
  expect(extractPushNotificationData(message)).toBe(message);
});

it.each([
  { push: { url: 'vornel://swap' }, links: ['vornel://swap'] },
  { push: { url: '' }, links: [null] },
  { push: {}, links: [null] },
  { push: { url: 'vornel://swap', is_silent: 'true' }, links: [] },
  { push: { url: 'vornel://swap', is_braze_internal: 'true' }, links: [] },
])('opens for the marketing push $push the links $links', ({ push, links }) => {
  const open = vi.fn();
  const subscription = subscribeToBrazePushOpens(open);
  expect(hearMarketingPush(push)).toBe(false);
  expect(hearMarketingPush({ sender: 'marketing', ...push })).toBe(true);
  subscription?.remove();
  hearMarketingPush({ sender: 'marketing', ...push });
  expect(open.mock.calls.flat()).toEqual(links);
});
