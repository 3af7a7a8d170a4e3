import {
  isLimitExecutionOrderType,
  type PerpsOrder,
  type PerpsOrderKind,
  type PerpsOrderParams,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';

type Direction = 'long' | 'short';

const readAmount = (text: string | undefined): number | undefined => {
  const value = Number(text || Number.NaN);
  return Number.isFinite(value) ? value : undefined;
};
const isPositive = (value: number | undefined): value is number => value !== undefined && value > 0;

export function getPositionDirection(size: string | undefined): Direction | 'unknown' {
  const coins = Number.parseFloat(size ?? '');
  if (!coins) return 'unknown';
  return coins > 0 ? 'long' : 'short';
}

/** The direction of the position that an order opens or closes. */
export const getOrderPositionDirection = ({ side, reduceOnly }: PerpsOrder): Direction =>
  (side === 'buy') !== (reduceOnly === true) ? 'long' : 'short';

/** Whether an order would wait in the book, which has lower fees. False if the book is not known. */
export function determineMakerStatus(
  {
    orderType,
    limitPrice,
    direction,
    bestAsk,
    bestBid,
    symbol,
  }: {
    orderType: PerpsOrderKind;
    limitPrice?: string;
    direction: Direction;
    bestAsk?: number;
    bestBid?: number;
    symbol: string;
  },
  logger?: { log(message: string, data: object): void },
): boolean {
  const price = readAmount(limitPrice);
  if (!isLimitExecutionOrderType(orderType) || !isPositive(price)) return false;
  if (bestAsk === undefined || bestBid === undefined) {
    logger?.log('Fee Calculation: No bid/ask data available, using conservative taker fee', { symbol });
    return false;
  }
  return direction === 'long' ? price < bestAsk : price > bestBid;
}

/** Whether the market price must rise above the trigger price or fall below it. */
export function inferTriggerConditionKey({
  detailedOrderType,
  side,
  triggerPrice,
  price,
}: Pick<PerpsOrder, 'detailedOrderType' | 'side' | 'triggerPrice' | 'price'>):
  | 'perps.order_details.price_above'
  | 'perps.order_details.price_below'
  | undefined {
  const trigger = readAmount(triggerPrice);
  if (!isPositive(trigger)) return undefined;
  const tell = (isAbove: boolean) => (isAbove ? 'perps.order_details.price_above' : 'perps.order_details.price_below');
  const isSale = side === 'sell';
  const type = detailedOrderType?.toLowerCase() ?? '';
  if (type.includes('take profit')) return tell(isSale);
  if (type.includes('stop')) return tell(!isSale);
  const own = readAmount(price);
  if (!isPositive(own) || own === trigger) return tell(isSale);
  return tell(isSale ? trigger > own : trigger < own);
}

/** Only unfilled limit orders can be changed, since the exchange replaces the whole order. */
export function isLimitOrderEditable(order: PerpsOrder): boolean {
  const { isSynthetic, status, orderType, isTrigger, filledSize, originalSize, size, remainingSize } = order;
  if (isSynthetic || status !== 'open' || orderType !== 'limit' || isTrigger) return false;
  if (isPositive(readAmount(filledSize || '0'))) return false;
  const [whole, left] = [readAmount(originalSize || size || '0'), readAmount(remainingSize || size || '0')];
  return whole === undefined || left === undefined || left >= whole;
}

/** Whether a market order flips a position, rather than enlarging or closing it. */
export function willFlipPosition(
  position: Pick<PerpsPosition, 'size'>,
  { isBuy, size, reduceOnly, orderType }: Pick<PerpsOrderParams, 'isBuy' | 'size' | 'reduceOnly' | 'orderType'>,
): boolean {
  if (reduceOnly || orderType !== 'market') return false;
  const held = new BigNumber(position.size);
  return held.gt(0) !== isBuy && new BigNumber(size).gt(held.abs());
}
