import { BigNumber } from 'bignumber.js';
import { TRADING_DEFAULTS } from '../constants/hyperLiquidConfig';
import type { PerpsPosition } from '../types/records';
import type { HyperLiquidOrder } from './adapters';
import type { Trader } from './HyperLiquidSession';
import { type OrderAction, type OrderOutcome, submitOrders } from './submitOrders';

/**
 * Flips a position, given an order of twice its size. Sends one order that can only close and one that opens: if a stop
 * loss has closed the position meanwhile, the whole order would open twice what the user wants.
 */
export async function submitFlip(action: OrderAction, position: PerpsPosition): Promise<OrderOutcome[]> {
  const { trader, orders } = action;
  const [whole] = orders;
  if (!whole || !(await canOpenAfterClose(trader, whole, position))) return submitOrders(action);
  const half = { ...whole, s: new BigNumber(whole.s).dividedBy(2).toFixed() };
  const [closed, opened] = await submitOrders({ ...action, orders: [{ ...half, r: true }, half] });
  if (!closed || !opened) return [];
  // The first result says how much was closed, or why nothing was; the second why nothing was opened.
  if (opened.error !== undefined) return [closed, opened];
  const parts = [closed, opened].flatMap(({ filledSize, averagePrice = Number.NaN }) =>
    filledSize === undefined ? [] : { size: new BigNumber(filledSize), price: averagePrice },
  );
  const filled = BigNumber.sum(0, ...parts.map(({ size }) => size));
  const average = BigNumber.sum(0, ...parts.map(({ size, price }) => size.times(price))).dividedBy(filled);
  return [
    {
      ...opened,
      filledSize: filled.toFixed(),
      // After a lost answer, the exchange may not list all fills yet.
      averagePrice: average.isNaN() ? undefined : average.decimalPlaces(8).toFixed(),
      // The second order is filled only after the first has closed all that was left of the position.
      submittedSize: new BigNumber(closed.filledSize ?? 0).plus(half.s).toFixed(),
    },
  ];
}

/**
 * Whether the exchange will still accept the opening order after the fees and losses of the closing one. If not, one
 * order has to do both. Should a take profit or stop loss close the position meanwhile, the exchange refuses that order
 * for lack of margin, or it opens less than the smallest order too much.
 */
async function canOpenAfterClose(
  { info, user, network }: Trader,
  order: HyperLiquidOrder,
  { symbol, size, positionValue, marginUsed, leverage }: PerpsPosition,
): Promise<boolean> {
  const { availableToTrade } = await info.activeAssetData({ user, coin: symbol });
  const balance = BigNumber.min(...availableToTrade).plus(marginUsed);
  const margin = new BigNumber(positionValue).dividedBy(leverage.value);
  const value = BigNumber.min(positionValue, new BigNumber(size).abs().times(order.p));
  return balance.gte(margin.times(1.5)) && value.gte(TRADING_DEFAULTS.amount[network]);
}
