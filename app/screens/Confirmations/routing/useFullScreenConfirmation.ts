import { useSelector } from 'react-redux';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentRoute } from '~/selectors/navigation';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';

export const isFullScreenConfirmationOpen = () => isRouteOpen(...Object.values(RouteNames.FULL_SCREEN_CONFIRMATIONS));

/** Whether a flow has opened the confirmation by itself. */
export function useFullScreenConfirmation(): { isFullScreenConfirmation: boolean } {
  // The tree tells nobody of its changes; the current route does.
  useSelector(selectCurrentRoute);
  return { isFullScreenConfirmation: isFullScreenConfirmationOpen() };
}
