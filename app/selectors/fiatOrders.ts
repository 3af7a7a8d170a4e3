import { createSelector } from '@reduxjs/toolkit';
import type { FiatOrder } from '~/reducers/fiatOrders';
import type { RootState } from '~/store/types';

export const getOrders = (state: RootState) => state.fiatOrders.orders;

export const getOrderById = (state: RootState, id: string): FiatOrder | undefined =>
  getOrders(state).find((order) => order.id === id);

/** The providers that the user has bought or sold with through the aggregator, each once. */
export const getOrdersProviders = createSelector([getOrders], (orders) => [
  ...new Set(
    orders
      .filter((order) => order.provider === 'AGGREGATOR' && order.state === 'COMPLETED')
      .map(({ data }) => (data as { provider?: { id?: string } }).provider?.id)
      .filter((id) => id !== undefined),
  ),
]);

const ENDS: readonly FiatOrder['state'][] = ['COMPLETED', 'FAILED', 'CANCELLED'];
export const hasEnded = ({ state }: Pick<FiatOrder, 'state'>) => ENDS.includes(state);

/** Those that somebody has to ask for; the others have ended, or their providers take no questions. */
export const getOpenOrders = createSelector([getOrders], (orders) =>
  orders.filter((order) => !hasEnded(order) && (order.provider === 'AGGREGATOR' || order.provider === 'RAMPS_V2')),
);

export const getCustomOrderIds = (state: RootState) => state.fiatOrders.customOrderIds;
export const getActivationKeys = (state: RootState) => state.fiatOrders.activationKeys;
export const getHasAgreedTransakNativePolicy = (state: RootState) => state.fiatOrders.hasAgreedTransakNativePolicy;

/** Whether there is anything to ask. Where there is not, the aggregator's code is never loaded. */
export const selectHasOpenFiatOrders = (state: RootState): boolean =>
  getCustomOrderIds(state).length > 0 || getOpenOrders(state).length > 0;
