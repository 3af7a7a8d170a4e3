import { useTheme } from '@nembra/design-system';
import {
  createNavigationContainerRef,
  DefaultTheme,
  type NavigationAction,
  NavigationContainer,
  type NavigationState,
  type ParamListBase,
} from '@react-navigation/native';
import { type ReactNode, useEffect, useMemo } from 'react';
import { useDispatch } from 'react-redux';
import { onNavigationReady, setCurrentRoute } from '~/actions/navigation';
import { backButton } from '~/platform/back-button';
import { isProduction } from '~/util/environment';
import { AppLogger } from '~/util/logger';
import { NavigationHolder, type NavigationReference } from './NavigationHolder';

const container = createNavigationContainerRef<ParamListBase>();
const { navigate, resetRoot, dispatch, setParams, getRootState, getCurrentRoute, canGoBack, goBack } = container;
const reference = {
  navigate,
  reset: (state) => resetRoot(state as NavigationState),
  dispatch,
  setParams,
  getRootState,
  getCurrentRoute,
  canGoBack,
  goBack,
} as NavigationReference;

/** Holds the whole tree of screens, and opens it to code outside of them. */
export function NavigationRoot({ children }: { children: ReactNode }) {
  const dispatchAction = useDispatch();
  useEffect(() => backButton.subscribe(leaveScreen), []);
  return (
    <NavigationContainer
      ref={container}
      theme={useNavigationTheme()}
      // The names of routes are not for the browser's history.
      documentTitle={{ enabled: false }}
      onReady={() => {
        NavigationHolder.navigation = reference;
        dispatchAction(onNavigationReady());
      }}
      onStateChange={() => {
        const route = getCurrentRoute();
        if (route) dispatchAction(setCurrentRoute(route.name));
      }}
      onUnhandledAction={reportLostAction}
    >
      {children}
    </NavigationContainer>
  );
}

function leaveScreen(): boolean {
  if (!container.isReady() || !canGoBack()) return false;
  goBack();
  return true;
}

/** A press that leads nowhere looks like any other. What else the action carries may be a secret. */
function reportLostAction({ type, payload }: NavigationAction): void {
  // Without a target it only goes back from a screen, or changes one, that has gone meanwhile.
  if (!payload || !('name' in payload)) return;
  const error = new Error(`No navigator takes ${type} ${payload.name}`);
  AppLogger.error(error);
  // biome-ignore lint/suspicious/noConsole: a flow through the built app listens here, and fails.
  if (!__DEV__ && !isProduction()) console.error(error.message);
}

/** What lies under the screens and between them while they move. */
function useNavigationTheme() {
  const { colors, themeAppearance } = useTheme();
  return useMemo(
    () => ({
      ...DefaultTheme,
      dark: themeAppearance === 'dark',
      colors: {
        primary: colors.primary.default,
        background: colors.background.default,
        card: colors.background.default,
        text: colors.text.default,
        border: colors.border.muted,
        notification: colors.error.default,
      },
    }),
    [colors, themeAppearance],
  );
}
