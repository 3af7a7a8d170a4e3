import {
  createNavigationContainerRef,
  NavigationContainer,
  type NavigationState,
  type ParamListBase,
} from '@react-navigation/native';
import type { ReactNode } from 'react';
import { useDispatch } from 'react-redux';
import { onNavigationReady, setCurrentRoute } from '~/actions/navigation';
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
  return (
    <NavigationContainer
      ref={container}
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
