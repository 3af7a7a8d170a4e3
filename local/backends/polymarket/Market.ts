import type { Hex } from 'viem';
import { keccak256, toHex } from 'viem/utils';
import { outcomeTokenId } from '../../chain/polymarketContracts';

/** The number of points in a dollar. All prices are whole points. */
export const DOLLAR = 10_000;

export type MarketSeed = {
  id: string;
  slug: string;
  question: string;
  label?: string;
  outcomes?: [string, string];
  /** The price of the first outcome, in dollars. */
  price: number;
  tick?: number;
  isNegRisk?: boolean;
  threshold?: number;
  sportsMarketType?: string;
  line?: number;
  volume: number;
  fee?: MarketFee;
};

/** The fee of a trade is rate x shares x (price x (1 - price)) ^ exponent dollars. */
export type MarketFee = { rate: number; exponent: number };

const SHARES_A_LEVEL = 2_000;
const LEVELS = 6;

/** A question with two outcomes, and the market maker's offers for both. */
export class Market {
  readonly conditionId: Hex;
  readonly outcomes: readonly [string, string];
  readonly tokenIds: readonly [string, string];
  readonly isNegRisk: boolean;
  readonly tick: number;
  price: number;
  /** The index of the winning outcome, once the market is resolved. */
  winner?: 0 | 1;
  /** How many shares the book offers on each side; undefined for the usual number. */
  offeredShares?: number;

  constructor(readonly seed: MarketSeed) {
    this.conditionId = keccak256(toHex(`local condition of ${seed.id}`));
    this.isNegRisk = seed.isNegRisk ?? false;
    this.outcomes = seed.outcomes ?? ['Yes', 'No'];
    this.tokenIds = [outcomeTokenId(this, 0), outcomeTokenId(this, 1)];
    this.tick = Math.round((seed.tick ?? 0.01) * DOLLAR);
    this.price = this.toPrice(seed.price);
  }

  /** Rounds to the nearest price that leaves room for bids and asks. */
  toPrice(dollars: number): number {
    const inTicks = Math.round((dollars * DOLLAR) / this.tick) * this.tick;
    return Math.min(Math.max(inTicks, 2 * this.tick), DOLLAR - 2 * this.tick);
  }

  priceOf(index: number): number {
    if (this.winner !== undefined) return this.winner === index ? DOLLAR : 0;
    return index === 0 ? this.price : DOLLAR - this.price;
  }

  /** The market maker's offers, the best first. It renews them after each trade. */
  offers(index: number, side: 'asks' | 'bids'): { price: number; shares: number }[] {
    if (this.winner !== undefined) return [];
    const step = side === 'asks' ? this.tick : -this.tick;
    let left = this.offeredShares ?? Number.POSITIVE_INFINITY;
    const offers: { price: number; shares: number }[] = [];
    for (let level = 1; level <= LEVELS; level++) {
      const price = this.priceOf(index) + level * step;
      const shares = Math.min(left, level * SHARES_A_LEVEL);
      if (price <= 0 || price >= DOLLAR || shares <= 0) break;
      offers.push({ price, shares });
      left -= shares;
    }
    return offers;
  }
}
