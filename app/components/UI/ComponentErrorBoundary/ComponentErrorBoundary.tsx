import { toErrorMessage } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import { ErrorBoundary } from '~/util/errorBoundary';

type Props = {
  componentLabel: string;
  onError?: () => void;
  /** For errors that are expected occasionally: they are counted, not reported. */
  dontTrackAsError?: boolean;
  children?: ReactNode;
};

/** Removes its children when they fail to render, and leaves the rest of the screen. */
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
