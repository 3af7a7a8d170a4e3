import { ToastSeverity, toast } from '@nembra/design-system';
import { rpcErrors } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { ErrorBoundary } from '~/util/errorBoundary';

type Props = { requestId: string; onReject?: () => void; children: ReactNode };

/** Rejects a request that cannot be drawn: the user could not read it, and all others would wait behind it. */
export function RequestErrorBoundary({ requestId: id, onReject, children }: Props) {
  const reject = () => {
    try {
      Engine.context.ApprovalController.rejectRequest(
        id,
        rpcErrors.internal('The wallet could not show this request.'),
      );
    } catch {
      // The request was answered a moment ago: a payment that is being sent must not be reported as rejected.
      return;
    }
    onReject?.();
    toast({ title: strings('confirm.undrawable_request'), severity: ToastSeverity.Warning });
  };
  return (
    // The key resets the state for each request: no acknowledgement, open section or error may carry over.
    <ErrorBoundary key={id} label="Confirmation" onError={reject}>
      {children}
    </ErrorBoundary>
  );
}
