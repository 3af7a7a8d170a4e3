/*
 * Runs the collection adapter against a stubbed `fetch` and a stopped clock, checking what reaches
 * the collector across outages, restarts and an opt-out. A restart is played by creating a second
 * adapter with the same settings, so whatever it sends from before must come from the persisted
 * state.
 */
import type { CollectedEvent } from '@nembra/analytics-controller';
import { stopClock } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { ANALYTICS_ANONYMOUS_ID } from './anonymousId';
import { createCollectionAdapter } from './getPlatformAdapter';

const clock = stopClock();
// Removes the stubbed `fetch`, so one test's answers don't reach the next.
afterEach(() => vi.unstubAllGlobals());

it('keeps events over an outage and a restart, and sends the anonymous ones without the user', async () => {
  const start = () => createCollectionAdapter({ url: 'https://events.test', writeKey: 'key', analyticsId: 'user' });
  vi.stubGlobal('fetch', async () => new Response('', { status: 503 }));
  const adapter = start();
  adapter.track('Opened', { place: 'home' });
  adapter.track('Added', { host: 'node.test', anonymous: true });
  // The collector answers 503 throughout these 30 seconds, so both events must still be queued
  // afterwards.
  await clock.advance(30_000);

  const arrived: CollectedEvent[] = [];
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    arrived.push(...JSON.parse(body).batch);
    return new Response('{}');
  });
  // Nothing new is tracked after the restart: completing the setup alone must send the kept
  // events.
  start().onSetupCompleted();
  await clock.advance(1);
  // Both events lose the device's id, but only the marked one loses the user's, and its mark is
  // gone from the properties.
  expect(arrived.map(({ userId, anonymousId, properties }) => ({ userId, anonymousId, properties }))).toEqual([
    { userId: 'user', anonymousId: ANALYTICS_ANONYMOUS_ID, properties: { place: 'home' } },
    { userId: ANALYTICS_ANONYMOUS_ID, anonymousId: ANALYTICS_ANONYMOUS_ID, properties: { host: 'node.test' } },
  ]);
});

it('reports a refusal last and sends nothing after it, also after a restart', async () => {
  const arrived: string[] = [];
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    arrived.push(...JSON.parse(body).batch.map(({ event }: CollectedEvent) => event));
    return new Response('{}');
  });
  const start = () => createCollectionAdapter({ url: 'https://events.test', writeKey: 'refused', analyticsId: 'user' });
  const adapter = start();
  adapter.track('Opened');
  adapter.track('Opted out');
  adapter.onOptOut?.();
  await clock.advance(1);
  // The queue is sent before collection ends, with the refusal as its last event.
  expect(arrived).toEqual(['Opened', 'Opted out']);

  vi.stubGlobal('fetch', async () => new Response('', { status: 503 }));
  adapter.track('Opened again');
  adapter.onOptOut?.();
  await clock.advance(30_000);
  vi.stubGlobal('fetch', async () => expect.fail('nothing may be sent'));
  start().onSetupCompleted();
  await clock.advance(30_000);
});
