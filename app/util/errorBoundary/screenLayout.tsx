import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type ReactElement, useCallback } from 'react';
import { RouteNames } from '~/navigation/routes';
import { backButton } from '~/platform/back-button';
import { DrawingFailed } from './DrawingFailed';
import { ErrorBoundary } from './ErrorBoundary';

/** For a navigator's `screenLayout`: a screen that fails to draw says so in its own place, and the others stay. */
export function screenLayout({ route, children }: { route: { name: string }; children: ReactElement }) {
  const Fallback = route.name === RouteNames.LOCK_SCREEN ? FailedCover : FailedScreen;
  return (
    <ErrorBoundary label={route.name} fallback={(retry) => <Fallback onRetry={retry} />}>
      {children}
    </ErrorBoundary>
  );
}

function FailedScreen({ onRetry }: { onRetry: () => void }) {
  const navigation = useNavigation();
  return <DrawingFailed onRetry={onRetry} onBack={navigation.canGoBack() ? () => navigation.goBack() : undefined} />;
}

/** Under the lock screen lies the wallet: no way leads back from it, failed or not. */
function FailedCover({ onRetry }: { onRetry: () => void }) {
  useFocusEffect(useCallback(() => backButton.subscribe(() => true), []));
  return <DrawingFailed onRetry={onRetry} />;
}
