import { createSelector } from '@reduxjs/toolkit';
import type { FiatOrder } from '~/reducers/fiatOrders';
import type { RootState } from '~/store/types';

export const getOrders = (state: RootState) => state.fiatOrders.orders;

export const getOrderById = (state: RootState, id: string): FiatOrder | undefined =>
  getOrders(state).find((order) => order.id === id);

/** The aggregator's providers with which the user has bought or sold, without duplicates. */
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

/** Orders whose status must be polled. The others have ended, or their providers do not support polling. */
export const getOpenOrders = createSelector([getOrders], (orders) =>
  orders.filter((order) => !hasEnded(order) && (order.provider === 'AGGREGATOR' || order.provider === 'RAMPS_V2')),
);

export const getCustomOrderIds = (state: RootState) => state.fiatOrders.customOrderIds;
export const getActivationKeys = (state: RootState) => state.fiatOrders.activationKeys;
export const getHasAgreedTransakNativePolicy = (state: RootState) => state.fiatOrders.hasAgreedTransakNativePolicy;

/** Whether any order must be polled. If not, the aggregator's code is not loaded. */
export const selectHasOpenFiatOrders = (state: RootState): boolean =>
  getCustomOrderIds(state).length > 0 || getOpenOrders(state).length > 0;
