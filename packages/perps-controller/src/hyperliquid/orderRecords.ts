import { isSameAddress } from '@nembra/primitives';
import type { FrontendOpenOrdersResponse, HistoricalOrdersResponse, UserFillsResponse } from '@nktkas/hyperliquid';
import { BigNumber } from 'bignumber.js';
import { TP_SL_CONFIG } from '../constants/perpsConfig';
import type { PerpsOrder, PerpsOrderFill, PerpsPosition, PerpsTriggerOrder } from '../types/records';
import { isSpotMarket } from '../utils/markets';
import { adaptPositionTriggerOrderFromSDK } from './adapters';

/** An order as the exchange describes it. Details may be missing. */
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

/** What waits in the books of perps. */
export const adaptOpenOrdersFromSDK = (orders: readonly RawOrder[]): PerpsOrder[] =>
  orders.filter(({ coin }) => !isSpotMarket(coin)).map((order) => adaptOrderFromSDK(order));

export function adaptPastOrderFromSDK({
  order,
  status,
  statusTimestamp,
}: HistoricalOrdersResponse[number]): PerpsOrder {
  // The exchange tells many reasons apart, "marginCanceled" and "tickRejected" among them.
  const word = /(cancel|reject)ed$/i.exec(status)?.[0].toLowerCase() ?? status.toLowerCase();
  return { ...adaptOrderFromSDK(order as RawOrder, word), lastUpdated: statusTimestamp };
}

/** A fill of that user. Whoever takes over from somebody who is liquidated has such a fill too, and has lost nothing. */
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
 * What waits to close a position. Its price is that of the exit for the whole of it. A long is closed by selling and a
 * short by buying: an exit of the other side was left by an earlier order and protects nothing here.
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
  // The exits that came with the order itself are bound to no position, and close it all the same.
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

/** The positions of one DEX with the orders that wait to close them. */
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
