/*
 * Turns an exchange's order book into price steps and decides how its prices are written, without
 * keeping any state. The market's price leads to a list of steps; the chosen step then decides
 * which grouping to request, how levels merge and how many decimals a price gets. Merged levels
 * are added up as decimals and kept as strings, while the totals become plain numbers for
 * comparing the sides.
 */
import {
  DECIMAL_PRECISION_CONFIG,
  formatPerpsFiat,
  PERPS_CONSTANTS,
  type PerpsOrderBook,
  type PerpsOrderBookLevel,
  type PerpsOrderBookParams,
  PRICE_RANGES_UNIVERSAL,
  type PriceRange,
} from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';

/** Levels shown per side in the pro view. */
export const FAST_ORDER_BOOK_LEVELS = 7;
const DEFAULT_LEVELS = 10;

export type BookSide = 'bid' | 'ask';
/**
 * maxTotal is the largest cumulative total among the levels kept here, so it must be worked out
 * again whenever levels are removed.
 */
export type GroupedBook = { bids: PerpsOrderBookLevel[]; asks: PerpsOrderBookLevel[]; maxTotal: number };

/**
 * Merges neighbouring levels into price steps. Bids are rounded down and asks up, so that no price looks better than it
 * is.
 */
export function aggregateOrderBookLevels(
  levels: PerpsOrderBookLevel[],
  step: number,
  side: BookSide,
): PerpsOrderBookLevel[] {
  if (levels.length === 0 || !(step > 0)) return levels;
  const rounding = side === 'bid' ? BigNumber.ROUND_FLOOR : BigNumber.ROUND_CEIL;
  const buckets = new Map<string, { price: BigNumber; size: BigNumber; notional: BigNumber }>();
  for (const { price, size, notional } of levels) {
    // Decimal division matters here: as doubles, 1.13 / 0.01 falls just below 113, and a bid would
    // drop a whole step to 1.12.
    const bucketPrice = new BigNumber(price).div(step).integerValue(rounding).times(step);
    const key = bucketPrice.toFixed();
    const { size: before, notional: notionalBefore } = buckets.get(key) ?? { size: ZERO, notional: ZERO };
    buckets.set(key, { price: bucketPrice, size: before.plus(size), notional: notionalBefore.plus(notional) });
  }
  // Best price first, because the running totals below add up in this order, outwards from the
  // spread.
  const sorted = [...buckets.values()].sort(
    (a, b) => (side === 'bid' ? b.price.comparedTo(a.price) : a.price.comparedTo(b.price)) ?? 0,
  );
  let total = ZERO;
  let totalNotional = ZERO;
  return sorted.map(({ price, size, notional }) => {
    total = total.plus(size);
    totalNotional = totalNotional.plus(notional);
    return {
      price: price.toFixed(),
      size: size.toFixed(),
      total: total.toFixed(),
      notional: notional.toFixed(2, BigNumber.ROUND_HALF_UP),
      totalNotional: totalNotional.toFixed(2, BigNumber.ROUND_HALF_UP),
    };
  });
}

const ZERO = new BigNumber(0);

export function groupOrderBook(
  { bids, asks }: Pick<PerpsOrderBook, 'bids' | 'asks'>,
  step?: number,
  levels = DEFAULT_LEVELS,
): GroupedBook {
  // Merging comes before the cut: 20 levels that merge in pairs leave 10, whereas cutting them to
  // 10 first would leave 5.
  const cut = (side: PerpsOrderBookLevel[], name: BookSide) =>
    (step ? aggregateOrderBookLevels(side, step, name) : side).slice(0, levels);
  return addMaxTotal({ bids: cut(bids, 'bid'), asks: cut(asks, 'ask') });
}

function addMaxTotal({ bids, asks }: Omit<GroupedBook, 'maxTotal'>): GroupedBook {
  // One NaN would turn the whole maximum into NaN. The 0 covers an empty book, for which Math.max
  // would return -Infinity.
  const totals = [...bids, ...asks].map(({ total }) => Number(total)).filter(Number.isFinite);
  return { bids, asks, maxTotal: Math.max(0, ...totals) };
}

/** How many times farther from the price than the median level a level may be. */
const FARTHEST = 3;

/** Leaves out levels far from the price, beside which a chart would squeeze all others into a line. */
export function keepNearLevels({ bids, asks }: GroupedBook): GroupedBook {
  const best = [...bids.slice(0, 1), ...asks.slice(0, 1)].map(({ price }) => Number(price));
  const middle = best.reduce((sum, price) => sum + price, 0) / best.length;
  const getDistance = ({ price }: PerpsOrderBookLevel) => Math.abs(Number(price) - middle);
  const distances = [...bids, ...asks].map(getDistance).sort((a, b) => a - b);
  const median = distances[Math.floor(distances.length / 2)] ?? 0;
  // With a median distance of 1.5, levels up to 4.5 away stay. Those removed lie at the outer end
  // of their side, so the cumulative totals of the others remain right.
  const isNear = (level: PerpsOrderBookLevel) => getDistance(level) <= median * FARTHEST;
  return addMaxTotal({ bids: bids.filter(isNear), asks: asks.filter(isNear) });
}

/** The shares of bids and asks in the shown book, in whole percent. */
export function getDepthRatio(
  bids: readonly PerpsOrderBookLevel[],
  asks: readonly PerpsOrderBookLevel[],
): { buyPercent: number; sellPercent: number } | null {
  // The last level's cumulative total is the size of the whole side. An empty side counts as 0.
  const [buy, sell] = [bids, asks].map((side) => {
    const total = Number(side.at(-1)?.total);
    return Number.isFinite(total) ? total : 0;
  }) as [number, number];
  if (!(buy + sell > 0)) return null;
  const buyPercent = Math.round((buy / (buy + sell)) * 100);
  // Taken as the remainder so that both add up to 100: totals of 1 and 7 give 13 and 87, while
  // rounding each would give 13 and 88.
  return { buyPercent, sellPercent: 100 - buyPercent };
}

/**
 * The power of ten of the first digit: 4 for 65000, -3 for 0.001.
 */
const getMagnitude = (value: number) => Number(value.toExponential().split('e')[1]);

/** The exchange's coarsest grouping that still contains every level of the step. */
export function calculateAggregationParams(
  step: number,
  price: number,
): Pick<PerpsOrderBookParams, 'nSigFigs' | 'mantissa'> {
  if (!(price > 0) || !(step > 0)) return { nSigFigs: 5 };
  // Counts the figures from the first digit of the price to that of the step: 65000 in steps of 10
  // gives 4 - 1 + 1 = 4. Below five, the figures alone suffice, as a grouping by 10 also contains
  // every level of a step of 20.
  const figures = getMagnitude(price) - getMagnitude(step) + 1;
  if (figures < 5) return { nSigFigs: Math.max(2, figures) as 2 | 3 | 4 };
  const firstDigit = Number(step.toExponential()[0]);
  if (firstDigit <= 1) return { nSigFigs: 5 };
  return { nSigFigs: 5, mantissa: firstDigit === 2 ? 2 : 5 };
}

const STEP_FACTORS = [1, 2, 5, 10, 100, 1000];

/** The price steps to choose from: the exchange's smallest step at this price, up to a thousand times that. */
export function getGroupingSteps(price: number, szDecimals?: number): number[] {
  if (!(price > 0)) return [];
  // Five significant figures, unless the market allows fewer decimals: 3411 gives 3 - 4 = -1, so
  // its steps start at 0.1.
  const finest = Math.max(getMagnitude(price) - 4, -getMaxPriceDecimals(szDecimals));
  // Parsing text such as 5e-1 avoids the rounding errors of a multiplication, so a saved step can
  // be found again by equality. Steps of a tenth of the price or more are left out.
  return STEP_FACTORS.map((factor) => Number(`${factor}e${finest}`)).filter((step) => step < price / 10);
}

const getMaxPriceDecimals = (szDecimals?: number) =>
  Number.isFinite(szDecimals)
    ? Math.max(0, DECIMAL_PRECISION_CONFIG.MaxPriceDecimals - Number(szDecimals))
    : DECIMAL_PRECISION_CONFIG.MaxPriceDecimals;

/** The shared format of all prices in one order book. */
export type OrderBookPriceFormat = { divisor: number; suffix: string; decimals: number };

const SCALES = [
  { divisor: 1e3, suffix: 'K' },
  { divisor: 1e6, suffix: 'M' },
] as const;
const SCALE_SPAN = 1000;
const MAX_SCALED_DECIMALS = 1;

export function getOrderBookPriceFormat(
  step: number | undefined,
  price?: number,
  szDecimals?: number,
): OrderBookPriceFormat | null {
  if (step === undefined || !Number.isFinite(step) || step <= 0) return null;
  const decimals = Math.min(countDecimalPlaces(step), getMaxPriceDecimals(szDecimals));
  const plain = { divisor: 1, suffix: '', decimals };
  if (price === undefined || !Number.isFinite(price)) return plain;
  const size = Math.abs(price);
  // A scale ends where the next begins: 65000 is written in K and 1,000,000 in M, and from 1e9 on
  // prices stay plain.
  const scale = SCALES.find(({ divisor }) => size >= divisor && size < divisor * SCALE_SPAN);
  if (!scale) return plain;
  // A step of 100 is 0.1 K and fits in one decimal. A step of 10 would need two, so the price is
  // written in full.
  const scaled = { ...scale, decimals: countDecimalPlaces(new BigNumber(step).div(scale.divisor).toNumber()) };
  if (scaled.decimals > MAX_SCALED_DECIMALS) return plain;
  return formatOrderBookPrice(price, scaled).length <= formatOrderBookPrice(price, plain).length ? scaled : plain;
}

export function formatOrderBookPrice(price: number | string, format: OrderBookPriceFormat | null): string {
  // Number('') is 0, so a blank price would otherwise show as zero.
  const value = typeof price === 'string' && price.trim() === '' ? Number.NaN : Number(price);
  if (!Number.isFinite(value)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  if (!format) return formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL });
  const ranges = getFixedDecimalRanges(format.decimals);
  return `${formatPerpsFiat(value / format.divisor, { ranges, stripTrailingZeros: false })}${format.suffix}`;
}

/** Counts the decimals of a number written without an exponent: 3 for 0.001, 8 for 1e-8. */
export function countDecimalPlaces(value: number): number {
  return new BigNumber(value).decimalPlaces() ?? 0;
}

/**
 * A single range that matches any value. Equal minimum and maximum decimals fix their number, so
 * the prices of a book line up.
 */
export const getFixedDecimalRanges = (decimals: number): readonly PriceRange[] => [
  { condition: () => true, minimumDecimals: decimals, maximumDecimals: decimals, threshold: 10 ** -decimals },
];
