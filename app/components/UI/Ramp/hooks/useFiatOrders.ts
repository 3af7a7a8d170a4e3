import { useSelector } from 'react-redux';
import { FIAT_ORDERS_POLL_MS } from '~/constants/on-ramp';
import { refreshFiatOrders } from '~/core/Ramps';
import { useInterval } from '~/hooks/useInterval';
import { selectHasOpenFiatOrders } from '~/selectors/fiatOrders';

/** Updates the orders that the ramps controller does not store, as long as any are open. */
export function useFiatOrders(): void {
  const hasOpenOrders = useSelector(selectHasOpenFiatOrders);
  useInterval(() => void refreshFiatOrders(), { delay: hasOpenOrders ? FIAT_ORDERS_POLL_MS : 0, immediate: true });
}
