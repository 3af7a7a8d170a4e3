import {
  DECIMAL_PRECISION_CONFIG,
  formatHyperLiquidPrice,
  type PerpsOrderKind,
  type PerpsPosition,
  toPlainText,
} from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { DevLogger } from '~/util/logger';

export type Direction = 'long' | 'short';

/** The basis for calculating take profit and stop loss. */
export type TpslBasis = {
  currentPrice?: number;
  direction?: Direction;
  leverage?: number;
  /** The order's limit price, or the position's entry price. */
  entryPrice?: number;
};

/** The largest distance of a stop loss from its base price, in percent. */
const FARTHEST_STOP = 99;

const sideOf = (direction: Direction) => (direction === 'long' ? 1 : -1);
const isAbove = (value: number | undefined, least: number): value is number => value !== undefined && value > least;

/** Reads a typed or formatted number, such as "$1,234.5". */
export function readFigure(text: string | undefined): number | undefined {
  const plain = text?.replace(/[$,]/g, '').trim();
  const value = Number.parseFloat(plain ?? '');
  return plain && Number.isFinite(value) ? value : undefined;
}

/** The return on margin at a price, in percent: "-50.00" for a loss of half the margin. */
export function calculateRoEForPrice(
  priceText: string,
  isProfit: boolean,
  isEditingPosition: boolean,
  { currentPrice, direction, leverage = 1, entryPrice }: TpslBasis,
): string {
  const entry = entryPrice || currentPrice;
  const price = readFigure(priceText);
  if (!isAbove(entry, 0) || !isAbove(price, 0) || !direction) return '';
  const roe = ((price - entry) / entry) * leverage * 100 * sideOf(direction);
  // A new order cannot have an exit on the wrong side, so its return is 0. For a position, the price may have moved
  // since.
  const isOnWrongSide = !isEditingPosition && (isProfit ? roe < 0 : roe > 0);
  return (isOnWrongSide ? 0 : roe).toFixed(2);
}

/** The return on a position's margin in percent if it is closed at `price`. */
export const getReturnAt = (
  price: number,
  { size, entryPrice, leverage }: Pick<PerpsPosition, 'size' | 'entryPrice' | 'leverage'>,
): number => (price / Number(entryPrice) - 1) * leverage.value * sideOf(Number(size) < 0 ? 'short' : 'long') * 100;

/** The price for a return on margin in percent, which is negative for a stop loss. */
export function calculatePriceForRoE(
  roePercentage: number,
  isProfit: boolean,
  { currentPrice, direction, leverage = 1, entryPrice }: TpslBasis,
): string {
  const inputs = { roePercentage, isProfit, currentPrice, direction, leverage, entryPrice };
  DevLogger.log('[TPSL Debug] calculatePriceForRoE inputs:', inputs);
  const base = entryPrice || currentPrice;
  if (!isAbove(base, 0) || !direction) return '';
  const most = FARTHEST_STOP * leverage;
  const roe = !isProfit && Math.abs(roePercentage) >= most ? -most : roePercentage;
  const price = base * (1 + (roe / (leverage * 100)) * sideOf(direction));
  const safe = !isProfit && price <= 0 ? base / 100 : price;
  const text = toPlainText(Number(safe.toFixed(decimalsOf(safe))));
  DevLogger.log('[TPSL Debug] calculatePriceForRoE result:', { text });
  return text;
}

function decimalsOf(price: number): number {
  if (price < 0.01) return 8;
  if (price < 1) return DECIMAL_PRECISION_CONFIG.MaxPriceDecimals;
  return price < 100 ? 4 : 2;
}

/** The distance of a price from the current one, in percent. Negative on the wrong side. */
export function calculatePercentageForPrice(
  priceText: string,
  isProfit: boolean,
  { currentPrice, direction }: Pick<TpslBasis, 'currentPrice' | 'direction'>,
): string {
  const price = readFigure(priceText);
  if (!currentPrice || price === undefined) return '';
  const difference = price - currentPrice;
  const magnitude = Math.abs((difference / currentPrice) * 100).toFixed(2);
  const isRightSide = (direction === 'long') === isProfit ? difference > 0 : difference < 0;
  return isRightSide ? magnitude : `-${magnitude}`;
}

export const isValidTakeProfit = (price: number, reference: number, direction: Direction) =>
  direction === 'long' ? price > reference : price < reference;
export const isValidStopLoss = (price: number, reference: number, direction: Direction) =>
  isValidTakeProfit(reference, price, direction);

/** Whether the stop loss triggers before the liquidation. */
export function isStopLossSafeFromLiquidation(
  stopLossPrice: string | undefined,
  liquidationPrice: number | undefined,
  direction: Direction,
): boolean {
  const price = readFigure(stopLossPrice);
  return price === undefined || !liquidationPrice || isValidTakeProfit(price, liquidationPrice, direction);
}

/** Whether a part of the position has no stop loss: each stop loss may cover only a part. */
export function lacksStopLoss({
  size,
  stopLossPrice,
  stopLossOrders = [],
}: Pick<PerpsPosition, 'size' | 'stopLossPrice' | 'stopLossOrders'>): boolean {
  if (stopLossPrice) return false;
  return BigNumber.sum(0, ...stopLossOrders.map((order) => order.size)).lt(new BigNumber(size).abs());
}

export type PerpsOrderTpSlWarnings = {
  doesStopLossRiskLiquidation: boolean;
  isTakeProfitPriceInvalid: boolean;
  isStopLossPriceInvalid: boolean;
  /** The price that the messages refer to. */
  tpslPriceType: 'entry' | 'current';
  stopLossPriceType: 'entry' | 'current';
};

/** Finds invalid exits in an order form. */
export function getPerpsOrderTpSlWarnings({
  orderType,
  limitPrice,
  direction,
  takeProfitPrice,
  stopLossPrice,
  liquidationPrice,
  marketPrice,
}: {
  orderType: PerpsOrderKind;
  limitPrice?: string;
  direction: Direction;
  takeProfitPrice?: string;
  stopLossPrice?: string;
  liquidationPrice?: number;
  marketPrice?: number;
}): PerpsOrderTpSlWarnings {
  const limit = orderType === 'limit' ? readFigure(limitPrice) : undefined;
  const isLimit = isAbove(limit, 0);
  // If the market has already passed the limit, the order fills at once, and a stop loss that was passed too would
  // close it again.
  const isPassed = isLimit && isAbove(marketPrice, 0) && isValidStopLoss(marketPrice, limit, direction);
  const [reference, stopReference] = [isLimit ? limit : marketPrice, isLimit && !isPassed ? limit : marketPrice];
  const isInvalid = (text: string | undefined, base: number | undefined, isValid: typeof isValidTakeProfit) => {
    const price = readFigure(text);
    return price !== undefined && isAbove(base, 0) && !isValid(price, base, direction);
  };
  return {
    doesStopLossRiskLiquidation: !isStopLossSafeFromLiquidation(stopLossPrice, liquidationPrice, direction),
    isTakeProfitPriceInvalid: isInvalid(takeProfitPrice, reference, isValidTakeProfit),
    isStopLossPriceInvalid: isInvalid(stopLossPrice, stopReference, isValidStopLoss),
    tpslPriceType: isLimit ? 'entry' : 'current',
    stopLossPriceType: isLimit && !isPassed ? 'entry' : 'current',
  };
}

/** Also true while the current price is not known; wait for it before sending. */
export function validateTPSLPrices(
  takeProfitPrice: string | undefined,
  stopLossPrice: string | undefined,
  { currentPrice, direction, liquidationPrice }: TpslBasis & { liquidationPrice?: number },
): boolean {
  if (!currentPrice || !direction) return true;
  const [takeProfit, stopLoss] = [readFigure(takeProfitPrice), readFigure(stopLossPrice)];
  return (
    (takeProfit === undefined || isValidTakeProfit(takeProfit, currentPrice, direction)) &&
    (stopLoss === undefined || isValidStopLoss(stopLoss, currentPrice, direction)) &&
    isStopLossSafeFromLiquidation(stopLossPrice, liquidationPrice, direction)
  );
}

export function hasTPSLValuesChanged(
  [takeProfitPrice, stopLossPrice]: readonly [string?, string?],
  [initialTakeProfit, initialStopLoss]: readonly [string?, string?],
): boolean {
  return (
    readFigure(takeProfitPrice) !== readFigure(initialTakeProfit) ||
    readFigure(stopLossPrice) !== readFigure(initialStopLoss)
  );
}

/** Formats 12.5 as "+ 12.50". Text that is being typed stays unchanged. */
export function formatRoEPercentageDisplay(text: string | undefined, isEditing: boolean): string {
  if (!text?.trim()) return '';
  if (isEditing && /^(?:\.|[+-]|[+-]? ?\d*\.?\d*)$/.test(text)) return text;
  const value = Number.parseFloat(text.replace(/^([+-]) /, '$1'));
  if (Number.isNaN(value)) return '';
  if (isEditing) return text;
  const magnitude = Math.abs(value);
  return `${value < 0 ? '-' : '+'} ${Number.isInteger(magnitude) ? magnitude : magnitude.toFixed(2)}`;
}

/** Cleans a typed percentage. Null if the typed character must be ignored. */
export function sanitizePercentageInput(text: string, previous?: string, maxDecimals = 5): string | null {
  const kept = text.replace(/[–—]/g, '-').replace(/[^\d.+-]/g, '');
  const single = kept.replace(/([+-])\1+/g, '$1');
  const isMixed = single.includes('+') && single.includes('-');
  const sign = /[+-]/.exec(single)?.[0] ?? '';
  const clean = isMixed ? sign + single.slice(1).replace(/[+-]/g, '') : single;
  const [, decimals = '', ...more] = clean.replace(/[+-]/g, '').split('.');
  if (more.length > 0) return null;
  if (previous !== undefined && decimals.length > maxDecimals && clean.length >= previous.length) return null;
  return clean;
}

/** Formats a percentage for its field: "100.00" becomes "100". */
export function safeParseRoEPercentage(text: string): string {
  const value = readFigure(text);
  return value === undefined ? '' : toPlainText(Number(value.toFixed(2)));
}

/** Formats a calculated price for the exchange. Undefined if it is not positive. */
export function toExitPrice(price: string, szDecimals = 0): string | undefined {
  if (!(Number(price) > 0)) return undefined;
  const text = formatHyperLiquidPrice({ price, szDecimals });
  return Number(text) > 0 ? text : undefined;
}

/** The expected profit or loss of an exit in dollars, before fees. */
export function calculateExpectedPnl({
  price,
  entryPrice,
  size,
  direction,
}: {
  price: string;
  entryPrice: number | undefined;
  size: number;
  direction: Direction;
}): number | undefined {
  const exit = readFigure(price);
  if (!isAbove(exit, 0) || !isAbove(entryPrice, 0) || !size) return undefined;
  return (exit - entryPrice) * Math.abs(size) * sideOf(direction);
}
