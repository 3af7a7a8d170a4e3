import { correctedNow, isYoungerThan } from '@nembra/controller-host';
import { addFiatOrder, removeFiatCustomIdData, updateFiatCustomIdData, updateFiatOrder } from '~/actions/fiatOrders';
import { FIAT_ORDERS_POLL_MS } from '~/constants/on-ramp';
import { MINUTE, SECOND } from '~/constants/time';
import { ReduxService } from '~/core/redux/ReduxService';
import type { CustomIdData, FiatOrder } from '~/reducers/fiatOrders';
import { getCustomOrderIds, getOpenOrders, getOrderById } from '~/selectors/fiatOrders';
import { noteSaleTransaction } from '../sale/sendSaleTransaction';
import { processCustomOrderId, processFiatOrder } from './processFiatOrder';

const LONGEST_WAIT_MS = 5 * MINUTE;

/** By the id of an order or a checkout. */
const attempts = new Map<string, { lastMs: number; failures: number }>();
let pass: Promise<void> | undefined;

/** Requests every order that has not ended and every open checkout once. Only one pass runs at a time. */
export function refreshFiatOrders(): Promise<void> {
  pass ??= refreshAll().finally(() => {
    pass = undefined;
  });
  return pass;
}

async function refreshAll(): Promise<void> {
  const state = ReduxService.store.getState();
  const orders = getOpenOrders(state);
  const checkouts = getCustomOrderIds(state);
  const now = Date.now();
  await Promise.all([
    ...orders.map((order) => attempt(order.id, now, getFloorMs(order), () => refreshOrder(order))),
    // Most checkouts are paid at once or never, so older ones are requested less often.
    ...checkouts.map((one) =>
      attempt(one.id, now, Math.min((correctedNow() - one.createdAt) / 10, LONGEST_WAIT_MS), () =>
        refreshCheckout(one),
      ),
    ),
  ]);
}

const getFloorMs = ({ provider, data }: FiatOrder) =>
  provider === 'AGGREGATOR' || provider === 'RAMPS_V2' ? (data.pollingSecondsMinimum ?? 0) * SECOND : 0;

async function attempt(id: string, now: number, floorMs: number, task: () => Promise<void>): Promise<void> {
  const { lastMs, failures } = attempts.get(id) ?? { lastMs: 0, failures: 0 };
  const backoffMs = failures > 0 ? FIAT_ORDERS_POLL_MS * 2 ** Math.min(failures - 1, 10) : 0;
  const waitMs = Math.max(Math.min(backoffMs, LONGEST_WAIT_MS), floorMs);
  // `Math.abs`, because a clock that was set back must not stop the requests for an order.
  if (isYoungerThan(waitMs, lastMs, now)) return;
  try {
    await task();
    attempts.set(id, { lastMs: now, failures: 0 });
  } catch {
    // The service or the network may be down; the next pass tries again.
    attempts.set(id, { lastMs: now, failures: failures + 1 });
  }
}

async function refreshOrder(order: FiatOrder): Promise<void> {
  noteSaleTransaction(order.id);
  const { dispatch, getState } = ReduxService.store;
  // If the wallet was erased meanwhile, its orders must not be reported.
  const isStillThere = () => getOrderById(getState(), order.id) !== undefined;
  await processFiatOrder(
    order,
    (refreshed) => dispatch(updateFiatOrder(refreshed)),
    (thunk) => isStillThere() && dispatch(thunk),
  );
}

async function refreshCheckout(customIdData: CustomIdData): Promise<void> {
  const { dispatch, getState } = ReduxService.store;
  const isStillThere = () => getCustomOrderIds(getState()).some(({ id }) => id === customIdData.id);
  await processCustomOrderId(customIdData, {
    dispatchUpdateFiatCustomIdData: (next) => next !== customIdData && dispatch(updateFiatCustomIdData(next)),
    dispatchRemoveFiatCustomIdData: (next) => dispatch(removeFiatCustomIdData(next)),
    dispatchAddFiatOrder: (order) => dispatch(addFiatOrder(order)),
    dispatchThunk: (thunk) => isStillThere() && dispatch(thunk),
  });
}

export function forgetAttempts(): void {
  attempts.clear();
}
