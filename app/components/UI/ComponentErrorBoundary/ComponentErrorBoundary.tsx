import { toErrorMessage } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import { ErrorBoundary } from '~/util/errorBoundary';

type Props = {
  componentLabel: string;
  onError?: () => void;
  /** For failures that are expected now and then: they are counted, not reported. */
  dontTrackAsError?: boolean;
  children?: ReactNode;
};

/** When what it holds fails to draw, that part disappears and the rest of the screen stays. */
export function ComponentErrorBoundary({ componentLabel, onError, dontTrackAsError, children }: Props) {
  const fail = (error: unknown) => {
    onError?.();
    if (dontTrackAsError) trackErrorAsAnalytics(`Component Error Boundary: ${componentLabel}`, toErrorMessage(error));
  };
  return (
    <ErrorBoundary label={componentLabel} onError={fail} isReported={!dontTrackAsError}>
      {children}
    </ErrorBoundary>
  );
}
