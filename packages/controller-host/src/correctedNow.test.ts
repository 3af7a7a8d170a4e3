/*
 * Sends requests through `sendRequest` with a stubbed fetch and checks what `correctedNow` makes
 * of the `Date` headers. Each case sets the phone's clock, calls `ask`, and compares the result
 * with `RIGHT`. The steady clock is the shared `steadyMs`, which is not reset between cases; that
 * does no harm, since `learnTimeFrom` empties the learned differences before each one.
 */
import { stopClock } from '@nembra/test-kit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { correctedNow, learnTimeFrom } from './correctedNow';
import { sendRequest } from './http';

/**
 * A whole second, because `toUTCString` drops the milliseconds.
 */
const RIGHT = Date.parse('2026-03-01T12:00:00.000Z');
const MINUTE_MS = 60_000;

stopClock();
let steadyMs = 5000;
let stopLearning: () => void;
beforeEach(() => {
  stopLearning = learnTimeFrom({ backEnds: ['https://own.example/api'], steadyNow: () => steadyMs });
});
afterEach(() => stopLearning());

/**
 * Moves only the steady clock while the request runs; the phone's clock stays put. A `date` in
 * `headers` replaces the right one.
 */
async function ask(url: string, headers: Record<string, string> = {}, { tookMs = 0, method = 'POST' } = {}) {
  const fetchFunction = async () => {
    steadyMs += tookMs;
    return new Response(null, { headers: { date: new Date(RIGHT).toUTCString(), ...headers } });
  };
  await sendRequest(url, { fetchFunction, method });
}

// An answer allows the range from its `Date` to one second later. A slow clock is raised to the
// start (0), a fast one lowered to the end (1000), and 500 lies within.
it.each([
  { phone: 'twenty minutes slow', offByMs: -20 * MINUTE_MS, told: 0 },
  { phone: 'twenty minutes fast', offByMs: 20 * MINUTE_MS, told: 1000 },
  { phone: 'half a second fast, which whole seconds cannot tell', offByMs: 500, told: 500 },
])('the time is right on a phone that is $phone', async ({ offByMs, told }) => {
  vi.setSystemTime(RIGHT + offByMs);
  expect(correctedNow()).toBe(RIGHT + offByMs);
  await ask('https://own.example/api/nonce');
  expect(correctedNow()).toBe(RIGHT + told);

  // The user changes the phone's clock, and five minutes pass.
  vi.setSystemTime(0);
  steadyMs += 5 * MINUTE_MS;
  expect(correctedNow()).toBe(RIGHT + told + 5 * MINUTE_MS);
});

// The 25 seconds of waiting widen the range to 26,000 ms, so a clock at 25,000 is kept.
it('a slow response does not set a correct clock back', async () => {
  vi.setSystemTime(RIGHT + 25_000);
  await ask('https://own.example/api', {}, { tookMs: 25_000 });
  expect(correctedNow()).toBe(RIGHT + 25_000);
});

it.each<[who: string, ...Parameters<typeof ask>]>([
  ['another service', 'https://own.example.evil.example/api'],
  ['the cache of the phone', 'https://own.example/api', { 'cache-control': 'max-age=60' }, { method: 'GET' }],
  ['a cache on the way', 'https://own.example/api', { age: '900' }],
  ['a back end without a time', 'https://own.example/api', { date: 'soon' }],
])('%s is not used to correct the time', async (_who, ...request) => {
  vi.setSystemTime(RIGHT + 20 * MINUTE_MS);
  await ask(...request);
  expect(correctedNow()).toBe(RIGHT + 20 * MINUTE_MS);
});

it('a response that must not be cached corrects the time', async () => {
  vi.setSystemTime(RIGHT - 20 * MINUTE_MS);
  await ask('https://own.example/api/flags', { 'cache-control': 'private, no-store' }, { method: 'GET' });
  expect(correctedNow()).toBe(RIGHT);
});

// With the wrong answer first, the second is clamped to `RIGHT` + 1000, which is then the median
// of 0, 1000 and 60 minutes. With it third, the median of 0, 0 and 60 minutes is 0.
it.each([
  { place: 'the first', answers: ['wrong', 'right'] },
  { place: 'the third', answers: ['right', 'right', 'wrong'] },
])('the time is correct although $place of several responses is wrong', async ({ answers }) => {
  vi.setSystemTime(RIGHT);
  const wrong = { date: new Date(RIGHT + 60 * MINUTE_MS).toUTCString() };
  for (const answer of answers) await ask('https://own.example/api', answer === 'wrong' ? wrong : {});
  expect(Math.abs(correctedNow() - RIGHT)).toBeLessThanOrEqual(1000);
});
