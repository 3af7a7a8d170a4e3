import type { FrontendOpenOrdersResponse, HistoricalOrdersResponse } from '@nktkas/hyperliquid';
import type { Account } from './Account';
import { writeUnits } from './amounts';
import type { Market } from './Market';

export type OrderState = HistoricalOrdersResponse[number]['status'];
type FrontendOrder = FrontendOpenOrdersResponse[number];

export type Builder = { address: string; tenthsBps: bigint };

export type Order = {
  id: number;
  /** Undefined for orders of the market maker. */
  account?: Account;
  market: Market;
  isBuy: boolean;
  price: bigint;
  /** The size that is not yet filled. */
  size: bigint;
  originalSize: bigint;
  reduceOnly: boolean;
  tif: FrontendOrder['tif'];
  trigger?: { price: bigint; isMarket: boolean; kind: 'tp' | 'sl'; hasFired: boolean };
  /** Whether it closes the whole position, whatever its size is by then. */
  isPositionTpsl: boolean;
  clientId?: `0x${string}`;
  builder?: Builder;
  /** Orders that start once this one is filled. */
  children: Order[];
  parent?: Order;
  placedAt: number;
  state: OrderState;
  stateAt: number;
  label?: FrontendOrder['orderType'];
};

export const isOpen = (order: Order): boolean => order.state === 'open' || order.state === 'triggered';

/** Whether an order is open and not waiting for its parent. */
export const isActive = (order: Order): boolean => isOpen(order) && !order.parent?.children.includes(order);

/**
 * Whether the price has reached an order's trigger. A selling stop triggers below the price, a selling take profit
 * above.
 */
export function isReached({ trigger, isBuy }: Order, price: bigint): boolean {
  if (!trigger) return false;
  return isBuy === (trigger.kind === 'sl') ? price >= trigger.price : price <= trigger.price;
}

export function describeOrder(order: Order): FrontendOrder {
  const { market, trigger, isBuy } = order;
  const writePrice = (price: bigint) => writeUnits(price, market.priceDecimals);
  const writeSize = (size: bigint) => writeUnits(size, market.seed.szDecimals);
  const isAbove = isBuy === (trigger?.kind === 'sl');
  return {
    coin: market.coin,
    side: isBuy ? 'B' : 'A',
    limitPx: writePrice(order.price),
    sz: writeSize(order.isPositionTpsl ? 0n : order.size),
    oid: order.id,
    timestamp: order.placedAt,
    origSz: writeSize(order.isPositionTpsl ? 0n : order.originalSize),
    triggerCondition: trigger ? `Price ${isAbove ? 'above' : 'below'} ${writePrice(trigger.price)}` : 'N/A',
    isTrigger: Boolean(trigger),
    triggerPx: writePrice(trigger?.price ?? 0n),
    children: order.children.filter(isOpen).map(describeOrder),
    isPositionTpsl: order.isPositionTpsl,
    reduceOnly: order.reduceOnly,
    orderType: order.label ?? labelOf(order),
    tif: trigger ? null : order.tif,
    cloid: order.clientId ?? null,
  };
}

function labelOf({ trigger, tif }: Order): FrontendOrder['orderType'] {
  if (!trigger) return tif === 'FrontendMarket' || tif === 'LiquidationMarket' ? 'Market' : 'Limit';
  return `${trigger.kind === 'sl' ? 'Stop' : 'Take Profit'} ${trigger.isMarket ? 'Market' : 'Limit'}`;
}
