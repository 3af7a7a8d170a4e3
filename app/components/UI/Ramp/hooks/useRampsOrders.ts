/*
 * Wraps the controller's orders in an object that stays the same until they change.
 */
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectRampsOrders } from '~/selectors/rampsController';

export function useRampsOrders() {
  const orders = useSelector(selectRampsOrders);
  return useMemo(() => ({ orders }), [orders]);
}
