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

/** The price as the exchange will have it; nothing for an empty field. */
export function canonicalizeOrderPrice(
  text: string | undefined,
  szDecimals = FALLBACK_SIZE_DECIMALS,
): string | undefined {
  const price = readFigure(text);
  return price && price > 0 ? formatHyperLiquidPrice({ price, szDecimals }) : undefined;
}

/**
 * What the order is expected to be filled at. 0 while nobody knows. A limit that the market has passed is filled at once,
 * at the market's better price.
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

/** Whether a limit order trades as soon as it arrives. */
export const isLimitPassed = ({ type, ...order }: OrderPrices & { marketPrice: number }): boolean =>
  type === 'limit' &&
  Number(order.limitPrice) > 0 &&
  order.marketPrice > 0 &&
  getProspectiveExecutionPrice({ type, ...order }) === order.marketPrice;

/** The worst price of an order that trades at the market once it is triggered. */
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

/** The most whole dollars, reckoned at one price, whose margin at another one fits the balance. */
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
  // What is cheaper than reckoned leaves room, which the price may take back before the order is triggered.
  const ratio = Math.max(1, executionPrice / sizingPrice);
  return getMaxAllowedAmount({
    spendableBalance: spendableBalance / ratio,
    assetPrice: sizingPrice,
    assetSzDecimals: szDecimals,
    leverage,
  });
}

/** The largest order that the balance bears, in whole dollars. */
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
      : // The exchange asks for the margin of the limit, also where the market is cheaper.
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
 * What the smallest size is worth, in dollars. Sizes are rounded up, so that less would buy many times what was typed in a
 * market that is counted in whole coins, or is said to be.
 */
export function getWorthOfStep({ price, szDecimals }: { price: number; szDecimals: number }): number {
  return Math.ceil(price * 10 ** -szDecimals * 100) / 100;
}

/** The least that the exchange takes, in dollars. It judges an order by its own price, which is a worse one for who sells. */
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

/** What is missing for an order that is made larger. The empty text where it fits. */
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

/** Hides what the user has, where they want that. */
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
