import {
  calculatePositionSize,
  floorToSizeDecimals,
  getMaxOrderValue,
  isLimitExecutionOrderType,
  isTriggerOrderType,
  type PerpsOrderParams,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { foretellPosition, getRefilledMargin, type PositionOutcome } from '../maths/liquidation';
import {
  canonicalizeOrderPrice,
  getMaxOrderAmount,
  getProspectiveExecutionPrice,
  isLimitPassed,
} from '../maths/orderAmounts';
import { determineMakerStatus } from '../orders/orderRules';
import type { PerpsOrderForm } from './orderForm';

/** The calculated figures of an order. */
export type ReckonedOrder = {
  /** The price at which the order will probably be filled. */
  executionPrice: number;
  /** The market has already passed the limit, so the order is filled as soon as it arrives. */
  isFilledAtOnce: boolean;
  isMaker: boolean;
  /** In coins, rounded as the exchange requires. */
  size: string;
  /** In dollars. */
  worth: number;
  /** The order's effect on the position in its market. Absent while there is no size. */
  outcome?: PositionOutcome;
  /** The margin that the order uses, or the remaining margin of a position that it reduces. */
  margin: number;
  /** The free balance that the order needs, after the margin that it frees itself. */
  requiredMargin: number;
  /** In whole dollars. */
  maxAmount: number;
  /** The largest amount with another leverage. */
  getMaxAmount(leverage: number): number;
  /** The order only closes a position, so leverage, take profit and stop loss do not apply. */
  isOnlyClosing: boolean;
  /** Whether the order can have a take profit and a stop loss. */
  hasExits: boolean;
};

type Facts = {
  /** 0 while it is not known. */
  marketPrice: number;
  bestBid?: number;
  bestAsk?: number;
  szDecimals: number;
  maxLeverage: number;
  position?: PerpsPosition;
  availableBalance: number;
  slippageBps: number;
};

/** Calculates an order's figures by the exchange's own rules. */
export function reckonOrder(form: PerpsOrderForm, facts: Facts): ReckonedOrder {
  const { type, direction, leverage, reduceOnly } = form;
  const { bestBid, bestAsk, szDecimals, maxLeverage, position, availableBalance, slippageBps } = facts;
  const isBuy = direction === 'long';
  const limitPrice = canonicalizeOrderPrice(form.limitPrice, szDecimals);
  const triggerPrice = canonicalizeOrderPrice(form.triggerPrice, szDecimals);
  // A limit order is filled by the best price of the other side.
  const marketPrice = (type === 'limit' && (isBuy ? bestAsk : bestBid)) || facts.marketPrice;
  const prices = { type, direction, limitPrice, triggerPrice, marketPrice };
  const executionPrice = getProspectiveExecutionPrice(prices);
  const isFilledAtOnce = isLimitPassed(prices);
  const size = form.coins
    ? floorToSizeDecimals(Number(form.coins), szDecimals).toFixed(szDecimals)
    : calculatePositionSize({ amount: form.amount, price: executionPrice, szDecimals });
  const foretell = (coins: BigNumber.Value, price = executionPrice) =>
    foretellPosition({ position, isBuy, size: coins, price, leverage, maxLeverage, reduceOnly });
  // The exchange checks the margin when the order arrives, at the market price, even if the order then waits for a
  // better price.
  const getFreedMargin = (coins: BigNumber.Value) =>
    Math.min(...[executionPrice, marketPrice].map((price) => foretell(coins, price)?.freedMargin ?? 0));
  const outcome = foretell(size);
  const { opened = 0, refilledMargin = 0 } = outcome ?? {};
  const ownMargin = (opened * executionPrice) / leverage + refilledMargin;
  // A position on the other side can be closed without free balance, and its margin can be used for what the order
  // opens.
  const held = new BigNumber(position?.size ?? 0);
  const closable = held.gt(0) !== isBuy ? held.abs() : new BigNumber(0);
  const freedMargin = getFreedMargin(closable);
  const getMaxAmount = (asked: number) => {
    const refilled = closable.isZero() ? getRefilledMargin(position, asked) : 0;
    const spendableBalance = Math.max(0, availableBalance + freedMargin - refilled);
    const balance = { szDecimals, maxLeverage, spendableBalance, slippageBps };
    const mostOpened = getMaxOrderAmount({ form: { ...form, leverage: asked }, marketPrice, ...balance });
    const mostClosed = Math.floor(closable.times(executionPrice).toNumber());
    return Math.min(mostClosed + mostOpened, getMaxOrderValue(maxLeverage, type));
  };
  // For a trigger order, the book at the trigger price is not known, so that price is used for both sides.
  const offers = isTriggerOrderType(type)
    ? { bestBid: Number(triggerPrice), bestAsk: Number(triggerPrice) }
    : { bestBid, bestAsk };
  const isOnlyClosing = outcome?.opened === 0;
  return {
    executionPrice,
    isFilledAtOnce,
    isMaker: determineMakerStatus({ orderType: type, limitPrice, direction, symbol: form.asset, ...offers }),
    size,
    worth: Number(size) * executionPrice,
    outcome,
    margin: outcome?.change === 'grows' ? ownMargin : (outcome?.margin ?? 0),
    requiredMargin: Math.max(refilledMargin, ownMargin - getFreedMargin(size)),
    maxAmount: getMaxAmount(leverage),
    getMaxAmount,
    isOnlyClosing,
    // An order that waits for its trigger has nothing that exits could close.
    hasExits: !reduceOnly && !isOnlyClosing && !isTriggerOrderType(type),
  };
}

/** The order as shown on the screen. */
export function toOrderParams(
  form: PerpsOrderForm,
  figures: Pick<ReckonedOrder, 'size' | 'hasExits' | 'isOnlyClosing' | 'isFilledAtOnce'> & {
    szDecimals: number;
    marketPrice?: number;
    maxSlippageBps: number;
    /** The form lets the user choose whether an order may only reduce a position. */
    hasReduceOnlySwitch?: boolean;
  },
): PerpsOrderParams {
  const { asset, direction, type, leverage } = form;
  const { size, hasExits, isOnlyClosing, isFilledAtOnce, hasReduceOnlySwitch } = figures;
  const { szDecimals, marketPrice, maxSlippageBps } = figures;
  const mayOpenLater = hasReduceOnlySwitch && type !== 'market' && !isFilledAtOnce;
  // The position may be closed before the order is filled, which must then not open a new one.
  const reduceOnly = form.reduceOnly || (isOnlyClosing && !mayOpenLater);
  const write = (price: string) => canonicalizeOrderPrice(price, szDecimals);
  const [takeProfitPrice, stopLossPrice] = [write(form.takeProfitPrice), write(form.stopLossPrice)];
  return {
    symbol: asset,
    isBuy: direction === 'long',
    size,
    orderType: type,
    currentPrice: marketPrice,
    ...(isLimitExecutionOrderType(type) ? { price: write(form.limitPrice) } : { maxSlippageBps }),
    ...(isTriggerOrderType(type) && { triggerPrice: write(form.triggerPrice) }),
    ...(reduceOnly && { reduceOnly }),
    ...(!reduceOnly && !isOnlyClosing && { leverage }),
    ...(hasExits && { takeProfitPrice, stopLossPrice }),
  };
}
