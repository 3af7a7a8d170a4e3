import { useSelector } from 'react-redux';
import { FIAT_ORDERS_POLL_MS, refreshFiatOrders, selectHasOpenFiatOrders } from '~/core/Ramps';
import { useInterval } from '~/hooks/useInterval';

/** Follows the orders that the ramps controller does not keep, while there are any. */
export function useFiatOrders(): void {
  const hasOpenOrders = useSelector(selectHasOpenFiatOrders);
  useInterval(refreshFiatOrders, { delay: hasOpenOrders ? FIAT_ORDERS_POLL_MS : undefined, immediate: true });
}
