import { DesignSystemProvider } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { DrawingFailed } from './DrawingFailed';
import { ErrorBoundary } from './ErrorBoundary';

/**
 * The outermost error boundary, around the whole interface. The Engine keeps running, and "Try again" renders the
 * interface anew.
 */
export function AppErrorBoundary({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary label="App" fallback={drawFailure}>
      {children}
    </ErrorBoundary>
  );
}

// Uses neither the store nor the user's theme, because they may have caused the error.
const drawFailure = (retry: () => void) => (
  <DesignSystemProvider themeSetting={undefined}>
    <DrawingFailed onRetry={retry} />
  </DesignSystemProvider>
);
