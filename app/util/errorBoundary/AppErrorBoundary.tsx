import { DesignSystemProvider } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { DrawingFailed } from './DrawingFailed';
import { ErrorBoundary } from './ErrorBoundary';

/** The last net, around all that is drawn. The wallet runs on behind it, and "Try again" draws it as in a new window. */
export function AppErrorBoundary({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary label="App" fallback={drawFailure}>
      {children}
    </ErrorBoundary>
  );
}

// Without the store and the user's theme: they may be what has failed.
const drawFailure = (retry: () => void) => (
  <DesignSystemProvider themeSetting={undefined}>
    <DrawingFailed onRetry={retry} />
  </DesignSystemProvider>
);
