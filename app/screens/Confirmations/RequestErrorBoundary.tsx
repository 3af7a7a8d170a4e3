import { ToastSeverity, toast } from '@nembra/design-system';
import { rpcErrors } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { ErrorBoundary } from '~/util/errorBoundary';

type Props = { requestId: string; onReject?: () => void; children: ReactNode };

/** A request that cannot be drawn is rejected: nobody could read it, and all others would wait behind it. */
export function RequestErrorBoundary({ requestId: id, onReject, children }: Props) {
  const reject = () => {
    try {
      Engine.context.ApprovalController.rejectRequest(
        id,
        rpcErrors.internal('The wallet could not show this request.'),
      );
    } catch {
      // It has been answered a moment ago. What is on its way must not be called turned down.
      return;
    }
    onReject?.();
    toast({ title: strings('confirm.undrawable_request'), severity: ToastSeverity.Warning });
  };
  return (
    // Nothing that was ticked, opened or broken for one request may be there for the next.
    <ErrorBoundary key={id} label="Confirmation" onError={reject}>
      {children}
    </ErrorBoundary>
  );
}
