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
import { foretellPosition, type PositionOutcome } from '../maths/liquidation';
import {
  canonicalizeOrderPrice,
  getMaxOrderAmount,
  getProspectiveExecutionPrice,
  isLimitPassed,
} from '../maths/orderAmounts';
import { determineMakerStatus } from '../orders/orderRules';
import type { PerpsOrderForm } from './orderForm';

/** What an order comes to. */
export type ReckonedOrder = {
  /** What the order is expected to be filled at. */
  executionPrice: number;
  /** The market has passed the limit already: the order is filled as soon as it arrives. */
  isFilledAtOnce: boolean;
  isMaker: boolean;
  /** In coins, as the exchange will get it. */
  size: string;
  /** In dollars. */
  worth: number;
  /** What the order makes of the position in its market. Nothing while there is no size. */
  outcome?: PositionOutcome;
  /** What the order binds, or what stays behind a position that it makes smaller. */
  margin: number;
  /** What has to be free for the order, besides the margin that it frees itself. */
  requiredMargin: number;
  /** In whole dollars. */
  maxAmount: number;
  /** What it would be at another leverage. */
  getMaxAmount(leverage: number): number;
  /** The order only closes what is held now, so that leverage, take profit and stop loss have nothing to apply to. */
  isOnlyClosing: boolean;
  /** Whether the order can have a take profit and a stop loss. */
  hasExits: boolean;
};

type Facts = {
  /** 0 while it is unknown. */
  marketPrice: number;
  bestBid?: number;
  bestAsk?: number;
  szDecimals: number;
  maxLeverage: number;
  position?: PerpsPosition;
  availableBalance: number;
  slippageBps: number;
};

/** Reckons an order by the rules by which the exchange will keep its books. */
export function reckonOrder(form: PerpsOrderForm, facts: Facts): ReckonedOrder {
  const { type, direction, leverage, reduceOnly } = form;
  const { bestBid, bestAsk, szDecimals, maxLeverage, position, availableBalance, slippageBps } = facts;
  const isBuy = direction === 'long';
  const limitPrice = canonicalizeOrderPrice(form.limitPrice, szDecimals);
  const triggerPrice = canonicalizeOrderPrice(form.triggerPrice, szDecimals);
  // A limit is met by the best offer of the other side.
  const marketPrice = (type === 'limit' && (isBuy ? bestAsk : bestBid)) || facts.marketPrice;
  const prices = { type, direction, limitPrice, triggerPrice, marketPrice };
  const executionPrice = getProspectiveExecutionPrice(prices);
  const isFilledAtOnce = isLimitPassed(prices);
  const size = form.coins
    ? floorToSizeDecimals(Number(form.coins), szDecimals).toFixed(szDecimals)
    : calculatePositionSize({ amount: form.amount, price: executionPrice, szDecimals });
  const foretell = (coins: BigNumber.Value, price = executionPrice) =>
    foretellPosition({ position, isBuy, size: coins, price, leverage, maxLeverage, reduceOnly });
  // The exchange checks an order when it arrives, at the market's price, even if the order then waits for a better one.
  const getFreedMargin = (coins: BigNumber.Value) =>
    Math.min(...[executionPrice, marketPrice].map((price) => foretell(coins, price)?.freedMargin ?? 0));
  const outcome = foretell(size);
  const ownMargin = ((outcome?.opened ?? 0) * executionPrice) / leverage;
  // What stands on the other side can be closed without any money, and its margin goes into what is opened then.
  const held = new BigNumber(position?.size ?? 0);
  const closable = held.gt(0) !== isBuy ? held.abs() : new BigNumber(0);
  const spendableBalance = availableBalance + getFreedMargin(closable);
  const getMaxAmount = (asked: number) => {
    const balance = { szDecimals, maxLeverage, spendableBalance, slippageBps };
    const mostOpened = getMaxOrderAmount({ form: { ...form, leverage: asked }, marketPrice, ...balance });
    const mostClosed = Math.floor(closable.times(executionPrice).toNumber());
    return Math.min(mostClosed + mostOpened, getMaxOrderValue(maxLeverage, type));
  };
  // The book around a trigger is not known yet, but for where it will be.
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
    requiredMargin: Math.max(0, ownMargin - getFreedMargin(size)),
    maxAmount: getMaxAmount(leverage),
    getMaxAmount,
    isOnlyClosing,
    // The exits of an order that still waits for its trigger would have nothing to close.
    hasExits: !reduceOnly && !isOnlyClosing && !isTriggerOrderType(type),
  };
}

/** The order as it stands on the screen. */
export function toOrderParams(
  form: PerpsOrderForm,
  figures: Pick<ReckonedOrder, 'size' | 'hasExits' | 'isOnlyClosing' | 'isFilledAtOnce'> & {
    szDecimals: number;
    marketPrice?: number;
    maxSlippageBps: number;
  },
): PerpsOrderParams {
  const { asset, direction, type, leverage } = form;
  const { size, hasExits, isOnlyClosing, isFilledAtOnce, szDecimals, marketPrice, maxSlippageBps } = figures;
  // A position may end by itself before the order comes, which would then open one of the other side.
  const reduceOnly = form.reduceOnly || (isOnlyClosing && (type === 'market' || isFilledAtOnce));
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
