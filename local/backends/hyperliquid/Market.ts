import { abs } from './amounts';
import type { DexSeed, MarketSeed } from './marketSeeds';
import type { Order } from './Order';
import { PriceHistory } from './PriceHistory';

const DAY_MS = 86_400_000;
const MAX_FIGURES = 5;

/**
 * A perpetual market with its order book. Prices and sizes are whole units; both sides of the book start with the
 * best order.
 */
export class Market {
  readonly coin: string;
  readonly priceDecimals: number;
  readonly history: PriceHistory;
  readonly listedAt: number;
  readonly bids: Order[] = [];
  readonly asks: Order[] = [];
  /** The mark price, which decides on triggers, funding and liquidations. */
  mark: bigint;
  /** In billionths per hour. */
  fundingRate: bigint;
  /** How many coins the market maker offers on each side; undefined for the usual number. */
  offeredSize?: bigint;
  isAtOpenInterestCap = false;
  /** Whether the market maker's orders are still around an older price. */
  isQuoteOld = true;

  constructor(
    readonly seed: MarketSeed,
    readonly dex: DexSeed,
    readonly assetId: number,
    readonly startsAt: number,
  ) {
    this.coin = seed.coin;
    this.priceDecimals = 6 - seed.szDecimals;
    this.history = new PriceHistory({ name: seed.coin, price: seed.price, volatility: seed.volatility, startsAt });
    this.mark = this.toPrice(seed.price);
    this.fundingRate = BigInt(seed.fundingRate ?? 0);
    this.listedAt = startsAt - (seed.listedHoursAgo ?? 20_000) * 3_600_000;
  }

  get maxLeverage(): bigint {
    return BigInt(this.seed.maxLeverage);
  }

  get isUsdc(): boolean {
    return this.dex.collateralToken === 0;
  }

  /** Rounds to the nearest price that an order may have. */
  toPrice(price: number): bigint {
    const units = BigInt(Math.round(price * 10 ** this.priceDecimals));
    const tick = this.tickAt(units);
    return ((units + tick / 2n) / tick) * tick || tick;
  }

  toNumber(price: bigint): number {
    return Number(price) / 10 ** this.priceDecimals;
  }

  /** The price step: prices are whole numbers or have at most five significant digits. */
  tickAt(price: bigint): bigint {
    const surplus = Math.max(0, String(price).length - MAX_FIGURES);
    return 10n ** BigInt(Math.min(surplus, this.priceDecimals));
  }

  get mid(): bigint | undefined {
    if (this.seed.isDelisted) return undefined;
    if (this.isQuoteOld) return this.mark;
    const [bid, ask] = [this.bids[0], this.asks[0]];
    return bid && ask ? (bid.price + ask.price) / 2n : this.mark;
  }

  /** Zero for a market that is younger than a day. */
  priceADayBefore(now: number): bigint {
    const time = now - DAY_MS;
    return time < this.listedAt ? 0n : this.toPrice(this.history.priceAt(time));
  }

  sideOf({ isBuy }: { isBuy: boolean }): Order[] {
    return isBuy ? this.bids : this.asks;
  }

  /** Adds an order to the book, behind those with the same price. */
  rest(order: Order): void {
    const side = this.sideOf(order);
    const place = side.findIndex(({ price }) => (order.isBuy ? price < order.price : price > order.price));
    side.splice(place === -1 ? side.length : place, 0, order);
  }

  remove(order: Order): void {
    const side = this.sideOf(order);
    const place = side.indexOf(order);
    if (place !== -1) side.splice(place, 1);
  }

  /** The value of so many coins, in dollars. */
  worth(size: bigint): bigint {
    return abs(size) * this.mark;
  }
}
