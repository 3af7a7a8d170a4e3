import { useSelector } from 'react-redux';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentRoute } from '~/selectors/navigation';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';

export const isFullScreenConfirmationOpen = () => isRouteOpen(...Object.values(RouteNames.FULL_SCREEN_CONFIRMATIONS));

/** Whether a flow has opened the confirmation itself. */
export function useFullScreenConfirmation(): { isFullScreenConfirmation: boolean } {
  // The navigation tree does not notify of changes, so re-render when the current route changes.
  useSelector(selectCurrentRoute);
  return { isFullScreenConfirmation: isFullScreenConfirmationOpen() };
}
