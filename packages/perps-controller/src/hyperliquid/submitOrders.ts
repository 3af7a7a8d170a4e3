import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import type { PerpsOrderGrouping } from '../types/records';
import { type ActionStatus, readStatuses } from './actionOutcome';
import type { HyperLiquidOrder } from './adapters';
import type { Trader } from './HyperLiquidSession';
import { sendOnce } from './sendOnce';

/** The result of one order. */
export type OrderOutcome = {
  orderId?: string;
  filledSize?: string;
  averagePrice?: string;
  /** The size to fill, if it is not that of the order. */
  submittedSize?: string;
  isResting?: boolean;
  /** Why the exchange refused the order. */
  error?: string;
};

export type OrderAction = {
  trader: Trader;
  orders: readonly HyperLiquidOrder[];
  grouping: PerpsOrderGrouping;
  builder: { b: Hex; f: number } | undefined;
};

export const createClientOrderId = (): Hex => `0x${crypto.randomUUID().replaceAll('-', '')}`;

/**
 * Sends several orders as one action and returns a result for each. If the answer is lost, the orders are looked up by
 * their client ids: treating that as a failure could place them twice.
 */
export async function submitOrders({ trader, orders, grouping, builder }: OrderAction): Promise<OrderOutcome[]> {
  const named = orders.map((order) => ({ ...order, c: order.c ?? createClientOrderId() }));
  return sendOnce(trader, {
    async act() {
      const action = trader.exchange.order({ orders: named, grouping, ...(builder && { builder }) });
      const outcomes = (await readStatuses(named.length, action)).map(readOutcome);
      const [main] = outcomes;
      // The status "waitingForTrigger" contains no order id.
      if (main && !main.error && !main.orderId) {
        const found = await findOrder(trader, named[0]!.c).catch(() => undefined);
        if (found) main.orderId = found.orderId;
      }
      return outcomes;
    },
    async look() {
      const found = await Promise.all(named.map(({ c }) => findOrder(trader, c)));
      if (!found.some(Boolean)) return undefined;
      // The orders were sent as one action: if one is found, all have arrived, and the missing ones were refused.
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

/** Finds an order by the exchange's id or the client's. Undefined when the exchange does not know it. */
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
