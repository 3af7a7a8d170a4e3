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

/** The navigation container with all screens. It also makes the navigation available to code outside of components. */
export function NavigationRoot({ children }: { children: ReactNode }) {
  const dispatchAction = useDispatch();
  useEffect(() => backButton.subscribe(leaveScreen), []);
  return (
    <NavigationContainer
      ref={container}
      theme={useNavigationTheme()}
      // Do not show route names in the browser's history.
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

/**
 * Reports a navigation action that no navigator has handled, since the user only sees a button without effect. Only the
 * type and the route's name are reported: the parameters may contain a secret.
 */
function reportLostAction({ type, payload }: NavigationAction): void {
  // An action without a route name is harmless: it goes back from a screen, or changes one, that has closed meanwhile.
  if (!payload || !('name' in payload)) return;
  const error = new Error(`No navigator takes ${type} ${payload.name}`);
  AppLogger.error(error);
  // biome-ignore lint/suspicious/noConsole: flows through the built app read this message and fail.
  if (!__DEV__ && !isProduction()) console.error(error.message);
}

/** The colours behind the screens, which are visible during transitions. */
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
