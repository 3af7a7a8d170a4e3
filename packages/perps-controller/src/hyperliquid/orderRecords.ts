import { isSameAddress } from '@nembra/primitives';
import type { FrontendOpenOrdersResponse, HistoricalOrdersResponse, UserFillsResponse } from '@nktkas/hyperliquid';
import { BigNumber } from 'bignumber.js';
import { TP_SL_CONFIG } from '../constants/perpsConfig';
import type { PerpsOrder, PerpsOrderFill, PerpsPosition, PerpsTriggerOrder } from '../types/records';
import { isSpotMarket } from '../utils/markets';
import { adaptPositionTriggerOrderFromSDK } from './adapters';

/** An open order in the exchange's format. Some fields may be missing. */
export type RawOrder = Pick<
  FrontendOpenOrdersResponse[number],
  'coin' | 'side' | 'limitPx' | 'sz' | 'oid' | 'timestamp' | 'origSz'
> &
  Partial<
    Pick<
      FrontendOpenOrdersResponse[number],
      'triggerPx' | 'isTrigger' | 'isPositionTpsl' | 'reduceOnly' | 'orderType' | 'cloid'
    >
  > & { children?: RawOrder[] };

export function adaptOrderFromSDK(order: RawOrder, status = 'open'): PerpsOrder {
  const { children = [], orderType } = order;
  const [takeProfit, stopLoss] = ['Take Profit', 'Stop'].map((label) =>
    children.find((child) => child.orderType?.startsWith(label)),
  );
  return {
    orderId: String(order.oid),
    symbol: order.coin,
    side: order.side === 'B' ? 'buy' : 'sell',
    orderType: orderType?.includes('Market') ? 'market' : 'limit',
    size: order.sz,
    originalSize: order.origSz,
    price: order.limitPx,
    filledSize: new BigNumber(order.origSz).minus(order.sz).toFixed(),
    remainingSize: order.sz,
    status,
    timestamp: order.timestamp,
    ...(orderType && { detailedOrderType: orderType }),
    ...(order.isTrigger && { isTrigger: true, triggerPrice: order.triggerPx }),
    reduceOnly: order.reduceOnly ?? false,
    isPositionTpsl: order.isPositionTpsl ?? false,
    ...(takeProfit && { takeProfitPrice: takeProfit.triggerPx, takeProfitOrderId: String(takeProfit.oid) }),
    ...(stopLoss && { stopLossPrice: stopLoss.triggerPx, stopLossOrderId: String(stopLoss.oid) }),
  };
}

/** The open orders of perps markets, without those of spot markets. */
export const adaptOpenOrdersFromSDK = (orders: readonly RawOrder[]): PerpsOrder[] =>
  orders.filter(({ coin }) => !isSpotMarket(coin)).map((order) => adaptOrderFromSDK(order));

export function adaptPastOrderFromSDK({
  order,
  status,
  statusTimestamp,
}: HistoricalOrdersResponse[number]): PerpsOrder {
  // The exchange has many such statuses, for example "marginCanceled" and "tickRejected".
  const word = /(cancel|reject)ed$/i.exec(status)?.[0].toLowerCase() ?? status.toLowerCase();
  return { ...adaptOrderFromSDK(order as RawOrder, word), lastUpdated: statusTimestamp };
}

/**
 * Converts a user's fill. A fill that takes over another user's liquidated position is also marked as a liquidation,
 * but this user was not liquidated.
 */
export function adaptFillFromSDK(fill: UserFillsResponse[number], user: string): PerpsOrderFill {
  const isOwn = isSameAddress(fill.liquidation?.liquidatedUser ?? user, user);
  const liquidation = isOwn ? fill.liquidation : undefined;
  return {
    orderId: String(fill.oid),
    tradeId: String(fill.tid),
    symbol: fill.coin,
    side: fill.side === 'B' ? 'buy' : 'sell',
    size: fill.sz,
    price: fill.px,
    pnl: fill.closedPnl,
    direction: fill.dir,
    fee: fill.fee,
    feeToken: fill.feeToken,
    timestamp: fill.time,
    startPosition: fill.startPosition,
    ...(liquidation && {
      liquidation: {
        liquidatedUser: liquidation.liquidatedUser,
        markPrice: liquidation.markPx,
        method: liquidation.method,
      },
    }),
  };
}

type TriggerOrders = {
  takeProfitPrice?: string;
  stopLossPrice?: string;
  takeProfitOrders: PerpsTriggerOrder[];
  stopLossOrders: PerpsTriggerOrder[];
};

/**
 * The take profit and stop loss orders of a position; its prices are those of the exits for the whole position. An
 * order on the wrong side, such as a sell for a short position, belongs to an earlier order and protects nothing.
 */
export function collectPositionTriggerOrders({
  orders,
  position,
  childOrderIds,
}: {
  orders: readonly RawOrder[];
  position: Pick<PerpsPosition, 'symbol' | 'size' | 'entryPrice'>;
  childOrderIds: ReadonlySet<number>;
}): TriggerOrders {
  const own = orders.filter(({ coin }) => coin === position.symbol);
  const closingSide = Number(position.size) > 0 ? 'A' : 'B';
  const isExit = ({ isTrigger, reduceOnly, side }: RawOrder) =>
    Boolean(isTrigger && reduceOnly && side === closingSide);
  const bound = own
    .flatMap((order) => [order, ...(order.children ?? [])])
    .filter((order) => isExit(order) && Boolean(order.isPositionTpsl) === Boolean(TP_SL_CONFIG.UsePositionBoundTpsl));
  const found = new Map<string, PerpsTriggerOrder>();
  for (const order of own) {
    if (!isExit(order) || childOrderIds.has(order.oid)) continue;
    const adapted = adaptPositionTriggerOrderFromSDK({
      rawOrder: order as Parameters<typeof adaptPositionTriggerOrderFromSDK>[0]['rawOrder'],
      positionSize: position.size,
      entryPrice: position.entryPrice,
    });
    if (adapted && !found.has(adapted.orderId)) found.set(adapted.orderId, adapted);
  }
  const all = [...found.values()];
  const takeProfitOrders = all.filter(({ direction }) => direction === 'take_profit');
  const stopLossOrders = all.filter(({ direction }) => direction !== 'take_profit');
  // Exits placed together with the opening order are not bound to the position, but close it too.
  const priceOf = (label: string, exits: readonly PerpsTriggerOrder[]) =>
    bound.findLast(({ orderType }) => orderType?.includes(label))?.triggerPx ??
    exits.findLast(({ isPartial }) => !isPartial)?.triggerPrice;
  const [takeProfitPrice, stopLossPrice] = [priceOf('Take Profit', takeProfitOrders), priceOf('Stop', stopLossOrders)];
  return {
    ...(takeProfitPrice && { takeProfitPrice }),
    ...(stopLossPrice && { stopLossPrice }),
    takeProfitOrders,
    stopLossOrders,
  };
}

/** Adds to each position of a DEX its take profit and stop loss orders. */
export function mergeTPSLIntoPositions(
  positions: readonly PerpsPosition[],
  orders: readonly RawOrder[],
): PerpsPosition[] {
  const childOrderIds = new Set(orders.flatMap(({ children = [] }) => children.map(({ oid }) => oid)));
  return positions.map((position) => {
    const exits = collectPositionTriggerOrders({ orders, position, childOrderIds });
    const counts = { takeProfitCount: exits.takeProfitOrders.length, stopLossCount: exits.stopLossOrders.length };
    return { ...position, ...exits, ...counts };
  });
}
