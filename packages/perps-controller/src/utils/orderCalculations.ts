import { PERPS_ERROR_CODES, type PerpsErrorCode } from '../constants/errorCodes';
import {
  BASIS_POINTS_DIVISOR,
  MAX_ORDER_MARGIN_BUFFER,
  ORDER_SLIPPAGE_CONFIG,
  SCALE_ORDER_COUNT,
} from '../constants/perpsConfig';
import { type HyperLiquidOrder, type HyperLiquidOrderType, toClientOrderId } from '../hyperliquid/adapters';
import type { PerpsOrderKind, PerpsTimeInForce } from '../types/orderKinds';
import type { DecimalText, PerpsOrderGrouping, PerpsValidationResult } from '../types/records';
import { formatHyperLiquidPrice, formatHyperLiquidSize, getPriceTick } from './decimals';
import { perpsError } from './errors';
import { getTriggerDirection, isLimitExecutionOrderType, isTriggerOrderType, toSDKTimeInForce } from './orderKinds';

export type OrderPriceAndSizeParams = {
  orderType: PerpsOrderKind;
  isBuy: boolean;
  finalPositionSize: number;
  currentPrice: number;
  limitPrice?: DecimalText;
  triggerPrice?: DecimalText;
  /** 0 means no slippage, not the default. */
  maxSlippageBps?: number;
  szDecimals: number;
};

/** The price and size to send. For an order at the market price, this is the worst price that it accepts. */
export function calculateOrderPriceAndSize(params: OrderPriceAndSizeParams): {
  orderPrice: number;
  formattedSize: string;
  formattedPrice: string;
} {
  const { finalPositionSize, szDecimals } = params;
  const orderPrice = calculateOrderPrice(params);
  return {
    orderPrice,
    formattedSize: formatHyperLiquidSize({ size: finalPositionSize, szDecimals }),
    formattedPrice: formatHyperLiquidPrice({ price: orderPrice, szDecimals }),
  };
}

function calculateOrderPrice({
  orderType,
  isBuy,
  currentPrice,
  limitPrice,
  triggerPrice,
  maxSlippageBps,
}: OrderPriceAndSizeParams): number {
  const { DefaultMarketSlippageBps, DefaultTpslSlippageBps } = ORDER_SLIPPAGE_CONFIG;
  const isTrigger = isTriggerOrderType(orderType);
  const trigger = isTrigger ? readTriggerPrice(triggerPrice, PERPS_ERROR_CODES.ORDER_TRIGGER_PRICE_POSITIVE) : 0;
  if (isLimitExecutionOrderType(orderType)) {
    if (!limitPrice) throw perpsError(PERPS_ERROR_CODES.ORDER_LIMIT_PRICE_REQUIRED);
    return Number.parseFloat(limitPrice);
  }
  const base = isTrigger ? trigger : currentPrice;
  const slippageBps = maxSlippageBps ?? (isTrigger ? DefaultTpslSlippageBps : DefaultMarketSlippageBps);
  return withSlippage({ price: base, slippageBps, isBuy });
}

/** The worst accepted price: higher for a buy, lower for a sell. */
function withSlippage({ price, slippageBps, isBuy }: { price: number; slippageBps: number; isBuy: boolean }): number {
  const part = slippageBps / BASIS_POINTS_DIVISOR;
  return price * (isBuy ? 1 + part : 1 - part);
}

function readTriggerPrice(price: string | undefined, code: PerpsErrorCode): number {
  if (!price) throw perpsError(PERPS_ERROR_CODES.ORDER_TRIGGER_PRICE_REQUIRED);
  const value = Number.parseFloat(price);
  if (!(value > 0)) throw perpsError(code);
  return value;
}

export type OrdersArrayParams = {
  assetId: number;
  isBuy: boolean;
  formattedPrice: string;
  formattedSize: string;
  reduceOnly?: boolean;
  orderType: PerpsOrderKind;
  timeInForce?: PerpsTimeInForce;
  clientOrderId?: string;
  triggerPrice?: DecimalText;
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  takeProfitSize?: DecimalText;
  stopLossSize?: DecimalText;
  szDecimals: number;
  grouping?: PerpsOrderGrouping;
};

/** The order, its take profit and its stop loss, in this order and in the exchange's format. */
export function buildOrdersArray(params: OrdersArrayParams): {
  orders: HyperLiquidOrder[];
  grouping: PerpsOrderGrouping;
} {
  const { assetId, isBuy, formattedPrice, formattedSize, szDecimals, takeProfitPrice, stopLossPrice } = params;
  const clientOrderId = toClientOrderId(params.clientOrderId);
  const main: HyperLiquidOrder = {
    a: assetId,
    b: isBuy,
    p: formattedPrice,
    s: formattedSize,
    r: params.reduceOnly ?? false,
    t: buildMainOrderTypeField(params),
    ...(clientOrderId && { c: clientOrderId }),
  };
  const buildChild = (tpsl: 'tp' | 'sl', price: string, size: string | undefined): HyperLiquidOrder => {
    const triggerPx = formatTriggerPrice(price, szDecimals, PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
    const worst = withSlippage({
      price: Number.parseFloat(price),
      // A stop must be filled, so the order's own slippage limit does not apply to it.
      slippageBps: ORDER_SLIPPAGE_CONFIG.DefaultTpslSlippageBps,
      isBuy: !isBuy,
    });
    return {
      a: assetId,
      b: !isBuy,
      p: tpsl === 'tp' ? triggerPx : formatHyperLiquidPrice({ price: worst, szDecimals }),
      s: size === undefined ? formattedSize : formatHyperLiquidSize({ size, szDecimals }),
      r: true,
      t: { trigger: { isMarket: tpsl === 'sl', triggerPx, tpsl } },
    };
  };
  return {
    orders: [
      main,
      ...(takeProfitPrice ? [buildChild('tp', takeProfitPrice, params.takeProfitSize)] : []),
      ...(stopLossPrice ? [buildChild('sl', stopLossPrice, params.stopLossSize)] : []),
    ],
    grouping: params.grouping ?? (takeProfitPrice || stopLossPrice ? 'normalTpsl' : 'na'),
  };
}

function buildMainOrderTypeField({
  orderType,
  timeInForce,
  triggerPrice,
  szDecimals,
}: OrdersArrayParams): HyperLiquidOrderType {
  if (orderType === 'limit') return { limit: { tif: toSDKTimeInForce(timeInForce) } };
  if (timeInForce) throw perpsError(PERPS_ERROR_CODES.ORDER_TIME_IN_FORCE_NOT_SUPPORTED);
  if (!isTriggerOrderType(orderType)) return { limit: { tif: 'FrontendMarket' } };
  return {
    trigger: {
      isMarket: !isLimitExecutionOrderType(orderType),
      triggerPx: formatTriggerPrice(triggerPrice, szDecimals, PERPS_ERROR_CODES.ORDER_TRIGGER_PRICE_POSITIVE),
      tpsl: getTriggerDirection(orderType) === 'stop' ? 'sl' : 'tp',
    },
  };
}

/**
 * Also refuses a price that rounds to zero at the market's precision: the exchange would trigger it at once, or never.
 */
function formatTriggerPrice(price: string | undefined, szDecimals: number, code: PerpsErrorCode): string {
  const text = formatHyperLiquidPrice({ price: readTriggerPrice(price, code), szDecimals });
  if (!(Number(text) > 0)) throw perpsError(code);
  return text;
}

/** Finds prices and sizes that are positive as typed but zero at the market's precision. */
export function validateOrderPrecision({
  triggerPrice,
  takeProfitPrice,
  stopLossPrice,
  takeProfitSize,
  stopLossSize,
  szDecimals,
}: Pick<
  OrdersArrayParams,
  'triggerPrice' | 'takeProfitPrice' | 'stopLossPrice' | 'takeProfitSize' | 'stopLossSize' | 'szDecimals'
>): PerpsValidationResult {
  const { ORDER_TPSL_SIZE_INVALID, ORDER_TRIGGER_PRICE_POSITIVE, ORDER_PRICE_POSITIVE } = PERPS_ERROR_CODES;
  const writePrice = (price: string) => formatHyperLiquidPrice({ price: Number.parseFloat(price) || 0, szDecimals });
  const writeSize = (size: string) => formatHyperLiquidSize({ size: Number.parseFloat(size), szDecimals });
  const checks = [
    { value: takeProfitSize, write: writeSize, error: ORDER_TPSL_SIZE_INVALID },
    { value: stopLossSize, write: writeSize, error: ORDER_TPSL_SIZE_INVALID },
    { value: triggerPrice, write: writePrice, error: ORDER_TRIGGER_PRICE_POSITIVE },
    { value: takeProfitPrice, write: writePrice, error: ORDER_PRICE_POSITIVE },
    { value: stopLossPrice, write: writePrice, error: ORDER_PRICE_POSITIVE },
  ];
  // An empty string means an empty form field.
  const failed = checks.find(({ value, write }) => value && !(Number(write(value)) > 0));
  return failed ? { isValid: false, error: failed.error } : { isValid: true };
}

/** The largest order value in whole dollars that the balance allows. */
export function getMaxAllowedAmount({
  spendableBalance,
  assetPrice,
  assetSzDecimals,
  leverage,
  orderType = 'market',
  limitPrice,
}: {
  spendableBalance: number;
  assetPrice: number;
  assetSzDecimals: number;
  leverage: number;
  orderType?: PerpsOrderKind;
  limitPrice?: number;
}): number {
  if (!spendableBalance || !assetPrice || assetSzDecimals === undefined) return 0;
  // A limit order above the market price needs margin at its limit price.
  const ratio = orderType === 'limit' && limitPrice && limitPrice > assetPrice ? limitPrice / assetPrice : 1;
  let amount = Math.floor((spendableBalance * leverage) / ratio);
  const size = Number(
    calculatePositionSize({ amount: String(amount), price: assetPrice, szDecimals: assetSzDecimals }),
  );
  if ((size * assetPrice * ratio) / leverage > spendableBalance) {
    amount -= Math.ceil(10 ** -assetSzDecimals * assetPrice);
  }
  return Math.max(0, Math.floor(amount * (1 - MAX_ORDER_MARGIN_BUFFER)));
}

/** The number of coins for an amount of dollars, rounded up so that the order is never worth less. */
export function calculatePositionSize({
  amount,
  price,
  szDecimals,
}: {
  amount: string | undefined;
  price: number;
  szDecimals: number;
}): string {
  if (szDecimals === undefined || szDecimals === null) {
    throw new Error('szDecimals is required for position size calculation');
  }
  if (szDecimals < 0) throw new Error(`szDecimals must be >= 0, got: ${szDecimals}`);
  const dollars = Number.parseFloat(amount || '0');
  if (!dollars || !price) return (0).toFixed(szDecimals);
  const step = 10 ** szDecimals;
  const rounded = Math.round((dollars / price) * step) / step;
  return (rounded * price < dollars ? rounded + 1 / step : rounded).toFixed(szDecimals);
}

/** Rounds down to the market's step. A value just below a step because of floating-point errors counts as that step. */
export function floorToSizeDecimals(value: number, decimals: number): number {
  const multiplier = 10 ** decimals;
  const scaled = value * multiplier;
  if (!Number.isFinite(scaled) || Math.abs(scaled) >= Number.MAX_SAFE_INTEGER) return value;
  const nearest = Math.round(scaled);
  const tolerance = Math.max(1e-9, Math.abs(scaled) * 8 * Number.EPSILON);
  let steps = Math.abs(scaled - nearest) < tolerance ? nearest : Math.floor(scaled);
  while (steps / multiplier > value) steps--;
  return steps / multiplier;
}

/** The prices of a scale order, lowest first and evenly spaced. */
export function computeScalePriceLadder({
  minPrice,
  maxPrice,
  count,
}: {
  minPrice: number;
  maxPrice: number;
  count: number;
}): number[] {
  checkScaleCount(count);
  if (!(Number.isFinite(minPrice) && Number.isFinite(maxPrice) && minPrice > 0 && maxPrice > minPrice)) {
    throw perpsError(PERPS_ERROR_CODES.ORDER_SCALE_RANGE_INVALID);
  }
  const step = (maxPrice - minPrice) / (count - 1);
  return Array.from({ length: count }, (_, rung) => (rung === count - 1 ? maxPrice : minPrice + step * rung));
}

/** The sizes of a scale order's parts, which add up to the whole. The lowest price gets the remainder. */
export function splitScaleSizes({
  totalSize,
  count,
  szDecimals,
}: {
  totalSize: number;
  count: number;
  szDecimals: number;
}): string[] {
  checkScaleCount(count);
  const units = Math.round(totalSize * 10 ** szDecimals);
  if (!Number.isSafeInteger(units) || units < count) throw perpsError(PERPS_ERROR_CODES.ORDER_SCALE_SIZE_TOO_SMALL);
  const base = Math.floor(units / count);
  const rest = units - base * count;
  return Array.from({ length: count }, (_, rung) =>
    formatHyperLiquidSize({ size: (rung === 0 ? base + rest : base) / 10 ** szDecimals, szDecimals }),
  );
}

function checkScaleCount(count: number): void {
  if (!Number.isInteger(count) || count < SCALE_ORDER_COUNT.min || count > SCALE_ORDER_COUNT.max) {
    throw perpsError(PERPS_ERROR_CODES.ORDER_SCALE_COUNT_INVALID);
  }
}

/** One tick better than the best price of the order's own side, unless that would trade at once. */
export function computeChaseQuotePrice({
  bestBid,
  bestAsk,
  isBuy,
  szDecimals,
}: {
  bestBid: number;
  bestAsk: number;
  isBuy: boolean;
  szDecimals: number;
}): string {
  const own = isBuy ? bestBid : bestAsk;
  const tick = getPriceTick(own, szDecimals);
  // Rounded before the comparison, since floating-point errors could put the sum just below the other side's price.
  const improved = formatHyperLiquidPrice({ price: isBuy ? own + tick : own - tick, szDecimals });
  const wouldTrade = isBuy ? Number(improved) >= bestAsk : Number(improved) <= bestBid;
  return wouldTrade ? formatHyperLiquidPrice({ price: own, szDecimals }) : improved;
}
