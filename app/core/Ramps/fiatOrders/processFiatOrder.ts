/*
 * Brings stored orders up to date and finds the orders of unfinished checkouts, then announces
 * what is new by analytics, a balance refresh and a toast. The request comes first; comparing,
 * announcing and storing then happen in one thunk on the state of that moment, because the store
 * may have changed meanwhile. The stored state is also what prevents a second announcement. If a
 * request fails, the error goes to the caller before anything is dispatched.
 */
import { FIAT_ORDER_PROVIDERS, FIAT_ORDER_STATES } from '~/constants/on-ramp';
import type { CustomIdData, FiatOrder } from '~/reducers/fiatOrders';
import { getOrderById, getOrders, hasEnded } from '~/selectors/fiatOrders';
import type { RootState, Thunk } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { whenIdle } from '~/util/whenIdle';
import { refreshBalancesOfChain } from '../refreshBalancesOfChain';
import { showV2OrderToast } from '../showV2OrderToast';
import { markTerminalOrderAnalyticsEmitted } from '../terminalOrderAnalytics';
import { trackEvent } from '../trackEvent';
import { aggregatorOrderToFiatOrder, processAggregatorOrder, processCustomOrderIdData } from './aggregatorOrders';
import { getOrderAnalyticsPayload } from './getOrderAnalyticsPayload';
import { processUnifiedOrder } from './processUnifiedOrder';

type DispatchThunk = (thunk: Thunk) => void;

export const stateHasOrder = (state: RootState, order: Pick<FiatOrder, 'id'>) =>
  getOrders(state).some(({ id }) => id === order.id);

/**
 * Returns the order with its provider's current data. If the provider cannot be asked, the order is returned
 * unchanged.
 */
export async function processOrder(order: FiatOrder): Promise<FiatOrder> {
  // Providers without a request here keep their order as it is. For the other two, a failed
  // request rejects and does not return the old order.
  switch (order.provider) {
    case FIAT_ORDER_PROVIDERS.WYRE_APPLE_PAY:
    case FIAT_ORDER_PROVIDERS.TRANSAK:
    case FIAT_ORDER_PROVIDERS.MOONPAY:
    case FIAT_ORDER_PROVIDERS.DEPOSIT:
      return order;
    case FIAT_ORDER_PROVIDERS.RAMPS_V2:
      return processUnifiedOrder(order);
    case FIAT_ORDER_PROVIDERS.AGGREGATOR:
      return processAggregatorOrder(order);
    default: {
      // Only these fields are logged, which leaves out the account and the provider's data.
      const { id: orderId, provider, orderType, state, network } = order;
      const error = new Error('FiatOrders::ProcessOrder unrecognized provider');
      AppLogger.error(error, { orderId, provider, orderType, state, network });
      return order;
    }
  }
}

/** Requests the state of an order, and reports and stores what has changed. A failed request changes nothing. */
export async function processFiatOrder(
  order: FiatOrder,
  onUpdate: (order: FiatOrder) => void,
  dispatchThunk: DispatchThunk,
): Promise<void> {
  const refreshed = await processOrder(order);
  dispatchThunk((_dispatch, getState) => {
    const state = getState();
    const stored = getOrderById(state, refreshed.id);
    // A slow answer may be older than the stored state.
    if (stored && hasEnded(stored) && !hasEnded(refreshed)) return;
    // If two refreshes both bring COMPLETED, the first stores it and the second finds the same
    // state and stays silent. An order that is not in the store counts as changed.
    if (stored?.state !== refreshed.state) announce(refreshed, state);
    onUpdate(refreshed);
  });
}

/** Looks for the order of an open checkout, until it is found or its id has expired. */
export async function processCustomOrderId(
  customIdData: CustomIdData,
  {
    dispatchUpdateFiatCustomIdData,
    dispatchRemoveFiatCustomIdData,
    dispatchAddFiatOrder,
    dispatchThunk,
  }: {
    dispatchUpdateFiatCustomIdData(customIdData: CustomIdData): void;
    dispatchRemoveFiatCustomIdData(customIdData: CustomIdData): void;
    dispatchAddFiatOrder(order: FiatOrder): void;
    dispatchThunk: DispatchThunk;
  },
): Promise<void> {
  const [next, order] = await processCustomOrderIdData(customIdData);
  if (order) {
    // The account comes from the checkout's record and replaces the wallet address in the
    // provider's answer.
    const found = { ...aggregatorOrderToFiatOrder(order), account: customIdData.account };
    dispatchThunk((_dispatch, getState) => {
      const state = getState();
      // The order may have been stored during the request, for example by another search for the
      // same id.
      if (stateHasOrder(state, found)) return;
      dispatchAddFiatOrder(found);
      // The order may have ended already, and then it is not requested again.
      announce(found, state);
    });
    // The id goes only after the order is stored, so an interruption between the two leaves the id
    // for another search. It also goes if the order was there already.
    dispatchRemoveFiatCustomIdData(customIdData);
  } else if (next.expired) dispatchRemoveFiatCustomIdData(next);
  else dispatchUpdateFiatCustomIdData(next);
}

function announce(order: FiatOrder, rootState: RootState): void {
  const { id, cryptocurrency, cryptoAmount, state, network } = order;
  const [eventName, params] = getOrderAnalyticsPayload(order, rootState);
  if (eventName) {
    trackEvent(eventName, params);
    if (order.provider === FIAT_ORDER_PROVIDERS.RAMPS_V2) markTerminalOrderAnalyticsEmitted(order.data);
  }
  // Neither the balances nor the toast are waited for, so they do not delay the storing of the
  // order.
  if (state === FIAT_ORDER_STATES.COMPLETED) void refreshBalancesOfChain(network);
  whenIdle(() => showV2OrderToast({ orderId: id, cryptocurrency, cryptoAmount, status: state }));
}
