import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import type { PerpsOrderGrouping } from '../types/records';
import { type ActionStatus, readStatuses } from './actionOutcome';
import type { HyperLiquidOrder } from './adapters';
import type { Trader } from './HyperLiquidSession';
import { sendOnce } from './sendOnce';

/** What has come of one order. */
export type OrderOutcome = {
  orderId?: string;
  filledSize?: string;
  averagePrice?: string;
  isResting?: boolean;
  /** Why the exchange did not take it. */
  error?: string;
};

export const createClientOrderId = (): Hex => `0x${crypto.randomUUID().replaceAll('-', '')}`;

/**
 * Sends orders as one action, and tells of each what has come of it. When the answer gets lost, the exchange is asked for
 * them by their client ids: whoever took that for a failure would send them twice.
 */
export async function submitOrders({
  trader,
  orders,
  grouping,
  builder,
}: {
  trader: Trader;
  orders: readonly HyperLiquidOrder[];
  grouping: PerpsOrderGrouping;
  builder: { b: Hex; f: number } | undefined;
}): Promise<OrderOutcome[]> {
  const named = orders.map((order) => ({ ...order, c: order.c ?? createClientOrderId() }));
  return sendOnce(trader, {
    async act() {
      const action = trader.exchange.order({ orders: named, grouping, ...(builder && { builder }) });
      const outcomes = (await readStatuses(named.length, action)).map(readOutcome);
      const [main] = outcomes;
      // "waitingForTrigger" is an answer without an id.
      if (main && !main.error && !main.orderId) {
        const found = await findOrder(trader, named[0]!.c).catch(() => undefined);
        if (found) main.orderId = found.orderId;
      }
      return outcomes;
    },
    async look() {
      const found = await Promise.all(named.map(({ c }) => findOrder(trader, c)));
      if (!found.some(Boolean)) return undefined;
      // They were one action: with one of them, all have arrived, and those without a trace were refused.
      return found.map((outcome) => outcome ?? { error: 'The exchange did not take the order' });
    },
    unknown: PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN,
  });
}

function readOutcome(status: ActionStatus): OrderOutcome {
  if (typeof status === 'string') return { isResting: true };
  const { error, resting, filled } = status;
  if (error !== undefined) return { error };
  if (filled) return { orderId: String(filled.oid), filledSize: filled.totalSz, averagePrice: filled.avgPx };
  return { orderId: resting && String(resting.oid), isResting: true };
}

/** An order by the exchange's id or the client's; nothing when the exchange has never seen it. */
export async function findOrder({ info, user }: Trader, id: number | Hex): Promise<OrderOutcome | undefined> {
  const answer = await info.orderStatus({ user, oid: id });
  if (answer.status !== 'order') return undefined;
  const { order, status } = answer.order;
  const orderId = String(order.oid);
  if (status === 'open' || status === 'triggered') return { orderId, isResting: true };
  const filled = new BigNumber(order.origSz).minus(order.sz);
  if (!filled.isGreaterThan(0)) return { orderId, error: `Order was not filled: ${status}` };
  const fills = (await info.userFills({ user })).filter(({ oid }) => oid === order.oid);
  const size = BigNumber.sum(0, ...fills.map(({ sz }) => sz));
  const spent = BigNumber.sum(0, ...fills.map(({ sz, px }) => new BigNumber(sz).times(px)));
  return {
    orderId,
    filledSize: filled.toFixed(),
    ...(size.isGreaterThan(0) && { averagePrice: spent.dividedBy(size).decimalPlaces(8).toFixed() }),
  };
}
