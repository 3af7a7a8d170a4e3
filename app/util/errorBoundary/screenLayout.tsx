import { suppressToasts } from '@nembra/design-system';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type ReactElement, useCallback, useEffect } from 'react';
import { RouteNames } from '~/navigation/routes';
import { backButton } from '~/platform/back-button';
import { DrawingFailed } from './DrawingFailed';
import { ErrorBoundary } from './ErrorBoundary';

/** A navigator's `screenLayout`: puts each screen in an error boundary, so that the other screens stay usable. */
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

/**
 * The lock and login screens cover the unlocked screens. Even if they fail to render, the back button must not leave
 * them and no toast may show above them.
 */
function FailedCover({ onRetry }: { onRetry: () => void }) {
  useFocusEffect(useCallback(() => backButton.subscribe(() => true), []));
  useEffect(suppressToasts, []);
  return <DrawingFailed onRetry={onRetry} />;
}
