/*
 * Keeps a short price history for the ticked coins, so that callers can ask for the price now or
 * at an earlier moment. In a lively world a timer nudges the prices once a second. `set` appends
 * an entry, drops outdated ones and then tells the listeners.
 */
import { dollarPrices } from '../../chain/dollarPrices';
import type { Surroundings } from '../backend';

export const tickedCoins = ['BTC', 'ETH', 'SOL'] as const;
export type TickedCoin = (typeof tickedCoins)[number];

const KEPT_MS = 2 * 3_600_000;

/** Coin prices, now and over the last two hours. */
export class CryptoTicker {
  readonly #prices = new Map<TickedCoin, { at: number; dollars: number }[]>();
  readonly #listeners = new Set<(coin: TickedCoin) => void>();

  constructor(private readonly world: Surroundings) {
    // The entry at time 0 gives lookups an answer before the first change.
    for (const coin of tickedCoins) this.#prices.set(coin, [{ at: 0, dollars: dollarPrices[coin] }]);
    if (!world.isLively) return;
    world.every(1_000, () => {
      for (const coin of tickedCoins) this.set(coin, this.priceAt(coin) * (1 + (Math.random() - 0.5) / 2_000));
    });
  }

  priceAt(coin: TickedCoin, at = this.world.now()): number {
    const known = this.#prices.get(coin)!;
    return (known.findLast((entry) => entry.at <= at) ?? known[0]!).dollars;
  }

  set(coin: TickedCoin, dollars: number): void {
    const now = this.world.now();
    const known = this.#prices.get(coin)!;
    known.push({ at: now, dollars: Math.round(dollars * 100) / 100 });
    // Tests the second entry, so the newest entry older than the window stays and still answers
    // for the window's start.
    while (known.length > 1 && known[1]!.at < now - KEPT_MS) known.shift();
    for (const listener of this.#listeners) listener(coin);
  }

  /** Returns a function that stops listening. */
  onChange(listener: (coin: TickedCoin) => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }
}

/** Finds the coin that "BTC", "btcusdt" or "btc/usd" names. */
export function readCoin(symbol: string | undefined): TickedCoin | undefined {
  const name = symbol?.toUpperCase().replace(/\/?USDT?$/, '');
  return tickedCoins.find((coin) => coin === name);
}
