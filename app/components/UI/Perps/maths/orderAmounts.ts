import {
  BASIS_POINTS_DIVISOR,
  DECIMAL_PRECISION_CONFIG,
  formatHyperLiquidPrice,
  getMaxAllowedAmount,
  getMaxOrderValue,
  isLimitExecutionOrderType,
  isTriggerOrderType,
  type PerpsOrderKind,
} from '@nembra/perps-controller';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { readFigure } from './tpsl';

type OrderPrices = {
  type: PerpsOrderKind;
  direction: 'long' | 'short';
  limitPrice?: string;
  triggerPrice?: string;
};

const FALLBACK_SIZE_DECIMALS: number = DECIMAL_PRECISION_CONFIG.FallbackSizeDecimals;

/** The price as the exchange accepts it. Undefined for an empty field. */
export function canonicalizeOrderPrice(
  text: string | undefined,
  szDecimals = FALLBACK_SIZE_DECIMALS,
): string | undefined {
  const price = readFigure(text);
  return price && price > 0 ? formatHyperLiquidPrice({ price, szDecimals }) : undefined;
}

/**
 * The price at which the order will probably be filled, or 0 if it is not known. A limit order that the market has
 * passed is filled at the market price.
 */
export function getProspectiveExecutionPrice({
  type,
  direction,
  limitPrice,
  triggerPrice,
  marketPrice,
}: OrderPrices & { marketPrice: number }): number {
  const offered = (isTriggerOrderType(type) && Number(triggerPrice)) || marketPrice;
  const limit = isLimitExecutionOrderType(type) ? Number(limitPrice) || 0 : 0;
  if (!limit || !offered) return limit || offered;
  return direction === 'long' ? Math.min(limit, offered) : Math.max(limit, offered);
}

/** Whether a limit order is filled as soon as it arrives. */
export const isLimitPassed = ({ type, ...order }: OrderPrices & { marketPrice: number }): boolean =>
  type === 'limit' &&
  Number(order.limitPrice) > 0 &&
  order.marketPrice > 0 &&
  getProspectiveExecutionPrice({ type, ...order }) === order.marketPrice;

/** The worst price of a triggered market order. */
export function getTriggerMarketSlippageCapPrice({
  triggerPrice,
  isBuy,
  slippageBps,
  szDecimals,
}: {
  triggerPrice: number;
  isBuy: boolean;
  slippageBps: number;
  szDecimals: number;
}): number {
  const part = slippageBps / BASIS_POINTS_DIVISOR;
  return Number(formatHyperLiquidPrice({ price: triggerPrice * (isBuy ? 1 + part : 1 - part), szDecimals }));
}

/** The largest order in whole dollars at `sizingPrice` whose margin at `executionPrice` fits the balance. */
export function getMaxAllowedAmountAtExecutionPrice({
  spendableBalance,
  sizingPrice,
  executionPrice,
  szDecimals,
  leverage,
}: {
  spendableBalance: number;
  sizingPrice: number;
  executionPrice: number;
  szDecimals: number;
  leverage: number;
}): number {
  if (!(sizingPrice > 0) || !(executionPrice > 0)) return 0;
  // A lower execution price does not allow more, since the price may rise again before the order is triggered.
  const ratio = Math.max(1, executionPrice / sizingPrice);
  return getMaxAllowedAmount({
    spendableBalance: spendableBalance / ratio,
    assetPrice: sizingPrice,
    assetSzDecimals: szDecimals,
    leverage,
  });
}

/** The largest order that the balance allows, in whole dollars. */
export function getMaxOrderAmount({
  form,
  marketPrice,
  szDecimals = FALLBACK_SIZE_DECIMALS,
  maxLeverage,
  spendableBalance,
  slippageBps,
}: {
  form: OrderPrices & { leverage: number };
  marketPrice: number;
  szDecimals?: number;
  maxLeverage: number;
  spendableBalance: number;
  slippageBps: number;
}): number {
  const { type, leverage, direction } = form;
  const limitPrice = canonicalizeOrderPrice(form.limitPrice, szDecimals);
  const triggerPrice = canonicalizeOrderPrice(form.triggerPrice, szDecimals);
  const sizingPrice = getProspectiveExecutionPrice({ type, direction, limitPrice, triggerPrice, marketPrice });
  const isTriggerMarket = isTriggerOrderType(type) && !isLimitExecutionOrderType(type);
  const executionPrice =
    isTriggerMarket && triggerPrice
      ? getTriggerMarketSlippageCapPrice({
          triggerPrice: Number(triggerPrice),
          isBuy: direction === 'long',
          slippageBps,
          szDecimals,
        })
      : // The exchange requires margin for the limit price, even if the market price is lower.
        Math.max(sizingPrice, (isLimitExecutionOrderType(type) && Number(limitPrice)) || 0);
  const amount = getMaxAllowedAmountAtExecutionPrice({
    spendableBalance,
    sizingPrice,
    executionPrice,
    szDecimals,
    leverage,
  });
  return Math.min(amount, getMaxOrderValue(maxLeverage, type));
}

/**
 * The value of the smallest size, in dollars. Sizes are rounded up, so a smaller amount could buy many times what was
 * typed in a market that only trades whole coins.
 */
export function getWorthOfStep({ price, szDecimals }: { price: number; szDecimals: number }): number {
  return Math.ceil(price * 10 ** -szDecimals * 100) / 100;
}

/**
 * The smallest order in dollars. The exchange checks an order at its own worst price, which is lower than the market
 * price for a sale.
 */
export function getMinimumAtWorstPrice({
  minimumOrderAmount,
  type,
  direction,
  slippageBps,
}: {
  minimumOrderAmount: number;
  type: PerpsOrderKind;
  direction: 'long' | 'short';
  slippageBps: number;
}): number {
  if (direction === 'long' || isLimitExecutionOrderType(type)) return minimumOrderAmount;
  return Math.ceil((minimumOrderAmount / (1 - slippageBps / BASIS_POINTS_DIVISOR)) * 100) / 100;
}

/** An error if the balance does not cover an order's additional margin, otherwise ''. */
export function getIncrementalMarginInsufficientBalanceError({
  editedNotionalUsd,
  currentNotionalUsd,
  spendableBalance,
  leverage,
  reduceOnly = false,
  mask,
}: {
  editedNotionalUsd: number;
  currentNotionalUsd: number;
  spendableBalance: number;
  leverage: number;
  reduceOnly?: boolean;
  mask?: Mask;
}): string {
  const isAmount = (value: number) => Number.isFinite(value) && value > 0;
  const added = editedNotionalUsd - currentNotionalUsd;
  if (reduceOnly || !isAmount(editedNotionalUsd) || !isAmount(leverage) || !(added > 0)) return '';
  const available = Number.isFinite(spendableBalance) ? spendableBalance : 0;
  const required = added / leverage;
  return required > available ? writeInsufficientBalance({ required, available, mask }) : '';
}

/** Hides an amount in privacy mode. */
type Mask = (amount: string) => string;

export const writeInsufficientBalance = ({
  required,
  available,
  mask = (amount) => amount,
}: {
  required: number;
  available: number;
  mask?: Mask;
}): string =>
  strings('perps.order.validation.insufficient_balance', {
    required: withDecimalMark(locale, required.toFixed(2)),
    available: mask(withDecimalMark(locale, available.toFixed(2))),
  });
