/*
 * Splits a large order into slices and sends each to the exchange as an immediate-or-cancel order
 * with a limit near the mark price. Starting an order trades nothing yet: trade handles one slice
 * per call and doesn't look at the clock, so its caller has to wait for nextAt. The twap travels
 * with each slice's order, and the fills added up through its note method decide how much later
 * slices ask for.
 */
import type { Account } from './Account';
import { least } from './amounts';
import type { Exchange } from './Exchange';
import type { Market } from './Market';

const SLICE_MS = 30_000;
/** The worst price of a slice, in percent from the mark price. */
const WORST = 3n;

export type Twap = {
  id: number;
  account: Account;
  market: Market;
  isBuy: boolean;
  size: bigint;
  done: bigint;
  spent: bigint;
  reduceOnly: boolean;
  minutes: number;
  startedAt: number;
  slices: number;
  state: 'activated' | 'finished' | 'terminated';
  note(trade: { size: bigint; price: bigint }): void;
};

/** Executes TWAP orders, which trade a slice every half minute. */
export class TwapDesk {
  readonly all: Twap[] = [];
  #lastId = 100;

  constructor(private readonly exchange: Exchange) {}

  get nextAt(): number {
    // Infinity when no order is running.
    return Math.min(Number.POSITIVE_INFINITY, ...this.#running().map(dueAt));
  }

  start(wish: Pick<Twap, 'account' | 'market' | 'isBuy' | 'size' | 'reduceOnly' | 'minutes'>): Twap {
    const twap: Twap = {
      ...wish,
      id: ++this.#lastId,
      done: 0n,
      spent: 0n,
      startedAt: this.exchange.now(),
      slices: 0,
      state: 'activated',
      note({ size, price }) {
        this.done += size;
        this.spent += size * price;
      },
    };
    this.all.push(twap);
    return twap;
  }

  /** Trades the next slice, that of the order whose slice is due first. */
  trade(): void {
    const twap = this.#running().sort((one, other) => dueAt(one) - dueAt(other))[0];
    if (!twap) return;
    const { account, market, isBuy, reduceOnly } = twap;
    const count = twap.minutes * 2;
    twap.slices++;
    const isLast = twap.slices === count;
    // A slice also trades what earlier slices could not.
    const due = isLast ? twap.size : (twap.size * BigInt(twap.slices)) / BigInt(count);
    // Size 7 over 2 minutes makes 4 slices with running targets 1, 3, 5 and 7. If only 1 is done
    // by the third slice, it asks for 4.
    const size = least(due - twap.done, twap.size - twap.done);
    if (size > 0n) {
      const worst = (market.mark * (isBuy ? 100n + WORST : 100n - WORST)) / 100n;
      const price = (worst / market.tickAt(worst)) * market.tickAt(worst);
      const label = 'Twap Slice' as const;
      this.exchange.place(account, { market, isBuy, price, size, reduceOnly, tif: 'Ioc', label, twap });
    }
    // The last slice ends the order even if part of it stays unfilled.
    if (isLast || twap.done >= twap.size) twap.state = 'finished';
  }

  #running(): Twap[] {
    return this.all.filter(({ state }) => state === 'activated');
  }
}

const dueAt = ({ startedAt, slices }: Twap): number => startedAt + (slices + 1) * SLICE_MS;
