import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useCurrentApprovalRequest } from '~/screens/Confirmations';
import { selectCurrentRoute } from '~/selectors/navigation';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const { ACCOUNT_CONNECT } = RouteNames.SHEET;

export const createMultichainAccountConnectNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  ACCOUNT_CONNECT,
);

/** Opens the connect sheet for the current connection request. */
export function PermissionApproval() {
  const { approvalRequest } = useCurrentApprovalRequest();
  // Runs again on route changes, because the sheet of the previous request has to close first.
  const currentRoute = useSelector(selectCurrentRoute);
  useEffect(() => {
    if (!approvalRequest || currentRoute === ACCOUNT_CONNECT || isRouteOpen(ACCOUNT_CONNECT)) return;
    const { id, origin } = approvalRequest;
    const details = createMultichainAccountConnectNavDetails({ hostInfo: { metadata: { id, origin } } });
    NavigationHolder.navigation?.navigate(...details);
  }, [approvalRequest, currentRoute]);
  return null;
}
