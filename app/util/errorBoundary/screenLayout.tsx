import { suppressToasts } from '@nembra/design-system';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type ReactElement, useCallback, useEffect } from 'react';
import { RouteNames } from '~/navigation/routes';
import { backButton } from '~/platform/back-button';
import { DrawingFailed } from './DrawingFailed';
import { ErrorBoundary } from './ErrorBoundary';

/** For a navigator's `screenLayout`: a screen that fails to draw says so in its own place, and the others stay. */
export function screenLayout({ route, children }: { route: { name: string }; children: ReactElement }) {
  const isCover = route.name === RouteNames.LOCK_SCREEN || route.name === RouteNames.ONBOARDING.LOGIN;
  const Fallback = isCover ? FailedCover : FailedScreen;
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

/** Under a cover lies the wallet: failed or not, no way leads back from it and no toast shows over it. */
function FailedCover({ onRetry }: { onRetry: () => void }) {
  useFocusEffect(useCallback(() => backButton.subscribe(() => true), []));
  useEffect(suppressToasts, []);
  return <DrawingFailed onRetry={onRetry} />;
}
