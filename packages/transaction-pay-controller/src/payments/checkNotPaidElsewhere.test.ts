import { learnTimeFrom, sendRequest } from '@nembra/controller-host';
import { afterEach, expect, it, vi } from 'vitest';
import type { TransactionPayQuote } from '../types';
import { checkNotPaidElsewhere } from './checkNotPaidElsewhere';

const RIGHT = Date.parse('2026-03-01T12:00:00.000Z');
const MINUTE_MS = 60_000;
const money = { account: '0xa1', chainId: '0x1', token: '0xb1', amount: '50' } as const;

const stops: (() => void)[] = [];
afterEach(() => {
  for (const stop of stops.splice(0)) stop();
  vi.useRealTimers();
});

const quote = {
  request: { from: money.account, sourceChainId: money.chainId, sourceTokenAddress: money.token },
  sourceAmount: { raw: money.amount },
} as unknown as TransactionPayQuote;

it.each([
  { clock: 'right', offByMs: 0 },
  { clock: 'twenty minutes slow', offByMs: -20 * MINUTE_MS },
  { clock: 'twenty minutes fast', offByMs: 20 * MINUTE_MS },
])(
  'recognises what this phone paid through a relay shortly before, with a clock that is $clock',
  async ({ offByMs }) => {
    vi.useFakeTimers({ now: RIGHT + offByMs, toFake: ['Date'] });
    stops.push(learnTimeFrom({ backEnds: ['https://own.example'], steadyNow: () => 5_000 }));
    const fetchFunction = async () => new Response(null, { headers: { date: new Date(RIGHT).toUTCString() } });
    await sendRequest('https://own.example/time', { fetchFunction, method: 'POST' });

    const isHandedOver = { by: 'pay', isHandedOver: true };
    const before = (id: string, minutes: number) => ({
      id,
      relay: { ...isHandedOver, time: Date.now() - minutes * MINUTE_MS },
      nembraPay: { progress: { expectation: { refund: money } } },
    });
    const call = vi.fn((..._args: unknown[]) => ({ transactions: [before('just now', 1), before('long ago', 30)] }));
    const asked = { id: 'asked', time: Date.now() - 10_000 };
    await checkNotPaidElsewhere(quote, asked as never, { call } as never);
    const look = call.mock.calls.find(([action]) => action === 'TransactionController:checkNotSpentSince');
    const since = look && (look[1] as { since: number }).since;
    expect(look?.[1]).toMatchObject({ ownAmounts: [50n] });
    expect(Math.abs((since ?? 0) - (RIGHT - 10_000))).toBeLessThanOrEqual(1_000);
  },
);

it.each([
  { of: 'a purchase', wrap: (exchange: object) => ({ orderId: '1', exchange }) },
  { of: 'a payment with a later deposit', wrap: (payment: object) => ({ settlement: {}, payment }) },
  { of: 'both', wrap: (payment: object) => ({ orderId: '1', exchange: { settlement: {}, payment } }) },
])('recognises what a relay has paid as a part of $of', async ({ wrap }) => {
  const relay = { by: 'pay', time: Date.now(), isHandedOver: true };
  const nembraPay = { progress: wrap({ expectation: { refund: money } }) };
  const call = vi.fn((..._args: unknown[]) => ({ transactions: [{ id: 'paid', relay, nembraPay }] }));
  await checkNotPaidElsewhere(quote, { id: 'asked', time: Date.now() } as never, { call } as never);
  expect(call).toHaveBeenCalledWith(
    'TransactionController:checkNotSpentSince',
    expect.objectContaining({ ownAmounts: [50n] }),
  );
});

it.each([
  { is: 'unknown', hash: undefined, ownAmounts: [50n] },
  { is: 'known', hash: '0xc1', ownAmounts: [] },
])('recognises its payment in a transaction of a relay while the hash is $is', async ({ hash, ownAmounts }) => {
  const relay = { time: Date.now(), isHandedOver: true };
  const progress = { batch: { batchId: '0xd1' }, expectation: { refund: money } };
  const transactions = [
    { id: 'paid', relay: { ...relay, by: 'pay' }, nembraPay: { progress } },
    { id: 'step', relay: { ...relay, by: 'delegation' }, batchId: '0xd1', hash },
  ];
  const call = vi.fn((..._args: unknown[]) => ({ transactions }));
  await checkNotPaidElsewhere(quote, { id: 'asked', time: Date.now() } as never, { call } as never);
  expect(call).toHaveBeenCalledWith(
    'TransactionController:checkNotSpentSince',
    expect.objectContaining({ ownAmounts }),
  );
});
