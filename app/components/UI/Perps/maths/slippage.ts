/*
 * Supplies the slippage settings in basis points, chooses the limit that applies to an order type
 * and estimates from an order book what a given dollar size would cost against the middle price.
 * The limit and the estimate are computed separately and share no state, but both are in basis
 * points and so can be compared directly. Percentages appear only through the two converters.
 */
import {
  BASIS_POINTS_DIVISOR,
  isLimitExecutionOrderType,
  isTriggerOrderType,
  MAX_SLIPPAGE_BOUNDS,
  ORDER_SLIPPAGE_CONFIG,
  PERPS_EVENT_VALUE,
  type PerpsOrderBook,
  type PerpsOrderKind,
} from '@nembra/perps-controller';

export const PERPS_SLIPPAGE_DEFAULT_BPS = ORDER_SLIPPAGE_CONFIG.DefaultMarketSlippageBps;
export const PERPS_TRIGGER_MARKET_DEFAULT_BPS = ORDER_SLIPPAGE_CONFIG.DefaultTpslSlippageBps;
export const PERPS_SLIPPAGE_MIN_BPS = MAX_SLIPPAGE_BOUNDS.MinBps;
export const PERPS_SLIPPAGE_MAX_BPS = MAX_SLIPPAGE_BOUNDS.MaxBps;
export const PERPS_SLIPPAGE_STEP_BPS = MAX_SLIPPAGE_BOUNDS.StepBps;
export const PERPS_SLIPPAGE_QUICK_PICKS_BPS = [50, 200, 300] as const;

const { MAX_SLIPPAGE_SOURCE } = PERPS_EVENT_VALUE;
export type MaxSlippageSource = (typeof MAX_SLIPPAGE_SOURCE)[keyof typeof MAX_SLIPPAGE_SOURCE];

export const bpsToPercent = (bps: number): number => bps / 100;
/** Rounds to whole basis points. Floating-point errors, as in 1.005 percent, must not round a half down. */
export const percentToBps = (percent: number): number => Math.round(Number((percent * 100).toFixed(6)));

/** The slippage limit for an order type. */
export function resolvePerpsMaxSlippageBps({
  orderType,
  maxSlippageBps,
  maxSlippageSource,
}: {
  orderType: PerpsOrderKind;
  maxSlippageBps: number;
  maxSlippageSource: MaxSlippageSource;
}): number {
  // Trigger orders that execute at a limit price are left out, so they keep the limit that was
  // passed in.
  const isTriggerMarket = isTriggerOrderType(orderType) && !isLimitExecutionOrderType(orderType);
  const isDefault = maxSlippageSource === MAX_SLIPPAGE_SOURCE.DEFAULT;
  // Only an untouched default is replaced. A limit from another source also applies to trigger
  // market orders.
  return isTriggerMarket && isDefault ? PERPS_TRIGGER_MARKET_DEFAULT_BPS : maxSlippageBps;
}

/** The expected slippage from the middle price, in basis points. Null if the order book is too small for the order. */
export function calculateEstimatedSlippageBps({
  orderBook,
  sizeUsd,
  isBuy,
}: {
  orderBook: Pick<PerpsOrderBook, 'midPrice' | 'asks' | 'bids'> | null;
  sizeUsd: number;
  isBuy: boolean;
}): number | null {
  // A missing book gives NaN here, which the check two lines below turns into null.
  const middle = Number(orderBook?.midPrice);
  const wanted = sizeUsd / middle;
  if (!orderBook || !(sizeUsd > 0) || !(middle > 0) || !Number.isFinite(wanted)) return null;
  let [left, cost] = [wanted, 0];
  // Levels are used up in the order given, so the estimate holds only if the best price comes
  // first.
  for (const level of isBuy ? orderBook.asks : orderBook.bids) {
    const [price, size] = [Number(level.price), Number(level.size)];
    if (!Number.isFinite(price) || !Number.isFinite(size) || size <= 0) continue;
    const taken = Math.min(left, size);
    cost += taken * price;
    left -= taken;
    if (left <= 0) {
      // Compares the average fill price with the middle. Buying $1,000 at a middle of 100 wants 10
      // coins; 6 at 100.1 and 4 at 100.3 cost 1,001.8, an average of 100.18, or 18 basis points.
      const worse = ((cost / wanted - middle) / middle) * BASIS_POINTS_DIVISOR;
      // A sale is worse when its average is below the middle, hence the changed sign. A better
      // price than the middle counts as 0.
      return Math.max(0, isBuy ? worse : -worse);
    }
  }
  return null;
}
