import { type Account, equityOf, marginOf } from './Account';
import { abs, divideUp, least, most, writeUnits } from './amounts';
import { isReached, type Order, type OrderState } from './Order';
import type { Twap } from './TwapDesk';

const MIN_VALUE = 10_000_000n;

/** A requested order, in whole units. */
export type OrderWish = Pick<Order, 'market' | 'isBuy' | 'price' | 'size' | 'reduceOnly' | 'tif'> &
  Partial<Pick<Order, 'trigger' | 'isPositionTpsl' | 'clientId' | 'builder' | 'label'>> & { twap?: Twap };

/** The exchange's error text for an order that it refuses. */
export function findRefusal(account: Account, wish: OrderWish): { text: string; state: OrderState } | undefined {
  const { market, isBuy, price, size, trigger, reduceOnly, tif } = wish;
  const { szDecimals, isDelisted } = market.seed;
  const refuse = (text: string, state: OrderState) => ({ text, state });
  if (isDelisted) return refuse('Trading is halted for this asset', 'rejected');
  if (size <= 0n && !wish.isPositionTpsl) return refuse('Order has zero size', 'rejected');
  if (!hasTicks(wish)) return refuse('Price must be divisible by tick size', 'tickRejected');
  if (trigger && isReached(wish as Order, market.mark)) return refuse('Invalid TP/SL price', 'badTriggerPxRejected');
  if (abs(price - market.mark) * 100n > market.mark * 95n && !trigger) {
    return refuse('Order price cannot be more than 95% away from the reference price', 'oracleRejected');
  }
  const held = account.positions.get(market)?.size ?? 0n;
  const closes = held !== 0n && held > 0n !== isBuy;
  const isWhole = closes && size >= abs(held);
  if (reduceOnly && !closes && (!trigger || wish.isPositionTpsl)) {
    return refuse('Reduce only order would increase position', 'reduceOnlyRejected');
  }
  if (!wish.isPositionTpsl && !(reduceOnly && isWhole) && !wish.twap && size * price < MIN_VALUE) {
    return refuse('Order must have minimum value of $10', 'minTradeNtlRejected');
  }
  const isIncrease = !reduceOnly && (!closes || size > abs(held));
  if (isIncrease && market.isAtOpenInterestCap) {
    const text = 'Order would increase open interest while open interest is capped';
    return refuse(text, 'positionIncreaseAtOpenInterestCapRejected');
  }
  if (isIncrease && !trigger && lacksMargin(account, { market, isBuy, price, size })) {
    return refuse('Insufficient margin to place order', 'perpMarginRejected');
  }
  const best = market.sideOf({ isBuy: !isBuy })[0];
  if (tif === 'Alo' && best && (isBuy ? price >= best.price : price <= best.price)) {
    const [bid, ask] = [market.bids[0], market.asks[0]].map((one) =>
      one ? writeUnits(one.price, 6 - szDecimals) : 'none',
    );
    return refuse(`Post only order would have immediately matched, bbo was ${bid}@${ask}`, 'badAloPxRejected');
  }
  return undefined;
}

/** Whether the account lacks the margin for what the order would add. */
export function lacksMargin(account: Account, order: Pick<Order, 'market' | 'isBuy' | 'price' | 'size'>): boolean {
  const { market, isBuy, price, size } = order;
  const { value: leverage } = account.leverageOf(market);
  const held = account.positions.get(market);
  const closed = held && held.size > 0n !== isBuy ? least(abs(held.size), size) : 0n;
  const added = size - closed;
  if (added === 0n) return false;
  const expected = isBuy ? least(price, market.mark) : most(price, market.mark);
  // The part that closes an opposite position releases its margin.
  const released =
    held && closed > 0n ? ((held.isCross ? marginOf(held) : equityOf(held)) * closed) / abs(held.size) : 0n;
  return account.free(market.dex) + released < divideUp(added * expected, leverage);
}

export const hasTicks = ({ market, price, trigger }: OrderWish): boolean =>
  [price, trigger?.price ?? price].every((one) => one > 0n && one % market.tickAt(one) === 0n);
