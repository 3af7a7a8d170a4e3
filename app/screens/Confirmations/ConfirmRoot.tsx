/*
 * Watches the current approval request and either takes the user to it or answers it with an
 * error. One effect rejects requests that have no screen to appear on; the other pushes the
 * confirmation modal for those that do. Both do nothing while there is no request. What is
 * rendered depends on the request alone: a loader without one, otherwise the approval host and the
 * template modal inside a boundary tied to the request's id.
 */
import { ToastSeverity, toast } from '@nembra/design-system';
import { providerErrors, rpcErrors } from '@nembra/primitives';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentRoute } from '~/selectors/navigation';
import { CONFIRMATION_ROUTES } from '~/util/navigation/isConfirmationOpen';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { RequestErrorBoundary } from './RequestErrorBoundary';
import { useCurrentApprovalRequest } from './request/useCurrentApprovalRequest';
import { useTransactionMetadataRequest } from './request/useTransactionMetadataRequest';
import { ApprovalHost } from './requestSheets/ApprovalHost';
import { selectApprovalScreen, selectCanShowRequests } from './routing/selectApprovalScreen';
import { shouldNavigateConfirmationModal } from './routing/shouldNavigateConfirmationModal';
import { isFullScreenConfirmationOpen } from './routing/useFullScreenConfirmation';
import { FlowLoaderModal } from './templates/FlowLoaderModal';
import { TemplateConfirmationModal } from './templates/TemplateConfirmationModal';

/** Opens the screen of each waiting request, or rejects the request with a reason, so that none waits unseen. */
export function ConfirmRoot() {
  const { approvalRequest } = useCurrentApprovalRequest();
  const transaction = useTransactionMetadataRequest();
  const screen = useSelector(selectApprovalScreen);
  const currentRoute = useSelector(selectCurrentRoute);
  const canShow = useSelector(selectCanShowRequests);

  useEffect(() => {
    if (!approvalRequest) return;
    const { id, type } = approvalRequest;
    // This rejection stays quiet: there is no toast, and error logging is switched off for the
    // call. The 'none' case below does tell the user, because a request they may be expecting will
    // never appear.
    if (screen === 'vanished') {
      Engine.rejectPendingApproval(id, rpcErrors.internal('The request was withdrawn.'), { logErrors: false });
    }
    if (screen === 'none') {
      Engine.rejectPendingApproval(
        id,
        providerErrors.unsupportedMethod(`The wallet cannot show this ${type} request.`),
      );
      toast({ title: strings('confirm.unsupported_request'), severity: ToastSeverity.Warning });
    }
  }, [approvalRequest, screen]);

  useEffect(() => {
    const isOnTop = CONFIRMATION_ROUTES.some((route) => route === currentRoute);
    // The current route is a dependency, so a request held back here because another confirmation
    // was on top gets its turn as soon as the user leaves that route.
    if (!approvalRequest || screen !== 'confirmation' || !canShow || isOnTop) return;
    // The full-screen check is a plain call made when the effect runs, not a subscription, so a
    // change in its answer alone does not run the effect again.
    if (!shouldNavigateConfirmationModal(approvalRequest.type, transaction, isFullScreenConfirmationOpen())) return;
    // This effect runs at every fee update, and would push a second copy when another screen is on top of the first.
    if (isRouteOpen(RouteNames.CONFIRMATION_REQUEST_MODAL)) return;
    NavigationHolder.navigation?.navigate(RouteNames.CONFIRMATION_REQUEST_MODAL);
  }, [approvalRequest, transaction, screen, currentRoute, canShow]);

  if (!approvalRequest) return <FlowLoaderModal />;
  return (
    <RequestErrorBoundary requestId={approvalRequest.id}>
      <ApprovalHost />
      <TemplateConfirmationModal />
    </RequestErrorBoundary>
  );
}
