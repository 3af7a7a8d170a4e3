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
    const quote = {
      request: { from: money.account, sourceChainId: money.chainId, sourceTokenAddress: money.token },
      sourceAmount: { raw: money.amount },
    } as unknown as TransactionPayQuote;
    const asked = { id: 'asked', time: Date.now() - 10_000 };
    await checkNotPaidElsewhere(quote, asked as never, { call } as never);
    const look = call.mock.calls.find(([action]) => action === 'TransactionController:checkNotSpentSince');
    const since = look && (look[1] as { since: number }).since;
    expect(look?.[1]).toMatchObject({ ownAmounts: [50n] });
    expect(Math.abs((since ?? 0) - (RIGHT - 10_000))).toBeLessThanOrEqual(1_000);
  },
);
