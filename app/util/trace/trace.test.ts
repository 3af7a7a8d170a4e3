import { stopClock } from '@nembra/test-kit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

vi.mock('~/platform/build-settings', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  reportSettings: { errorReportsUrl: 'https://errors.test', errorReportsKey: 'a key' },
}));

type Step = {
  transaction: string;
  start_timestamp: number;
  timestamp: number;
  contexts: { trace: { span_id: string; parent_span_id?: string } };
};

const clock = stopClock();
let sent: Step[];
let tracing: typeof import('./index');

const durations = () =>
  sent.map(({ transaction, start_timestamp, timestamp }) => [transaction, Math.round(timestamp - start_timestamp)]);

// Each test starts like a new install, in which the user has not been asked for consent yet.
beforeEach(async () => {
  sent = [];
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    sent.push(JSON.parse(body.split('\n').at(-1)!));
    return new Response('{}');
  });
  vi.resetModules();
  tracing = await import('./index');
});
afterEach(() => vi.unstubAllGlobals());

it('buffers steps until the user agrees, then reports them with their original times and parents', async () => {
  tracing.trace({ name: 'Journey' });
  await clock.advance(1_000);
  tracing.trace({ name: 'Step', parentContext: tracing.getTraceContext({ name: 'Journey' }) });
  await clock.advance(2_000);
  tracing.endTrace({ name: 'Step' });
  tracing.endTrace({ name: 'Journey' });
  await clock.advance(60_000);
  expect(sent).toEqual([]);

  tracing.updateCachedConsent(true);
  await tracing.flushBufferedTraces();
  expect(durations()).toEqual([
    ['Step', 2],
    ['Journey', 3],
  ]);
  expect(sent[0]?.contexts.trace.parent_span_id).toBe(sent[1]?.contexts.trace.span_id);
});

it('never reports steps from before or during a refusal', async () => {
  tracing.trace({ name: 'Before' }, () => undefined);
  tracing.updateCachedConsent(false);
  tracing.trace({ name: 'During' }, () => undefined);
  tracing.updateCachedConsent(true);
  await tracing.flushBufferedTraces();
  expect(sent).toEqual([]);
});

it('ends a step when it is started again, and drops one that never ends', async () => {
  tracing.updateCachedConsent(true);
  tracing.trace({ name: 'Forgotten' });
  tracing.trace({ name: 'Twice' });
  await clock.advance(200_000);
  tracing.trace({ name: 'Twice' });
  await clock.advance(250_000);
  tracing.endTrace({ name: 'Twice' });
  tracing.endTrace({ name: 'Forgotten' });
  expect(durations()).toEqual([
    ['Twice', 200],
    ['Twice', 250],
  ]);
});
