import { useTheme } from '@nembra/design-system';
import {
  createNavigationContainerRef,
  DefaultTheme,
  NavigationContainer,
  type NavigationState,
  type ParamListBase,
} from '@react-navigation/native';
import { type ReactNode, useEffect, useMemo } from 'react';
import { useDispatch } from 'react-redux';
import { onNavigationReady, setCurrentRoute } from '~/actions/navigation';
import { backButton } from '~/platform/back-button';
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
