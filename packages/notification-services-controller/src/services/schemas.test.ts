/*
 * Runs the sample records through the reader, and in the first test through processing as well, to
 * check what is kept, skipped and shortened.
 */
import { expect, it } from 'vitest';
import { processAndFilterNotifications } from '../records/processing';
import {
  createMockApiNotifications,
  createMockNotificationERC20Sent,
  createMockNotificationEthReceived,
} from '../records/samples';
import { readApiNotifications } from './schemas';

it('parses a record of every type, and keeps the shown fields', () => {
  const samples = createMockApiNotifications();
  const processed = processAndFilterNotifications(readApiNotifications(samples));
  expect(processed.map(({ type }) => type)).toEqual(samples.map(({ type }) => type));
  // Processing replaces `created_at` and `unread` with `createdAt` and `isRead`, so these two are
  // left out of the comparison.
  expect(processed).toMatchObject(samples.map(({ created_at, unread, ...fields }) => fields));
});

it('skips only an invalid record, and shortens long texts', () => {
  const good = createMockNotificationEthReceived();
  const { payload } = good;
  // Each entry breaks one thing: no object at all, an unknown type, an unreadable date, a hash
  // that is not hex, and a negative amount.
  const odd = [
    null,
    { ...good, type: 'moon_landing' },
    { ...good, created_at: 'yesterday' },
    { ...good, payload: { ...payload, tx_hash: 'javascript:alert(1)' } },
    { ...good, payload: { ...payload, data: { ...payload.data, amount: { eth: '-1' } } } },
  ];
  const named = { ...good, payload: { ...payload, network: { ...payload.network, name: 'x'.repeat(1e6) } } };
  // The valid record comes last, which shows that the failures before it do not stop the reading.
  const [read, ...others] = readApiNotifications([...odd, named]);
  expect(others).toEqual([]);
  expect(JSON.stringify(read).length).toBeLessThan(2000);
});

it('leaves out transfers of zero, which attackers send so that users copy their address', () => {
  const [coin, token] = [createMockNotificationEthReceived(), createMockNotificationERC20Sent()];
  // A decimal zero is used here and a plain '0' below, as both notations must count as nothing.
  coin.payload.data.amount.eth = '0.00';
  token.payload.data.token.amount = '0';
  expect(readApiNotifications([coin, token])).toEqual([]);
});
