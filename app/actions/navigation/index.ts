import { NavigationActionType } from './types';

export { NavigationActionType };

/** Dispatched when the navigation container is ready. */
export const onNavigationReady = () => ({ type: NavigationActionType.ON_NAVIGATION_READY }) as const;
/** Dispatched when the main navigator is mounted. */
export const mainNavigatorReady = () => ({ type: NavigationActionType.MAIN_NAVIGATOR_READY }) as const;
export const setCurrentRoute = (route: string) =>
  ({ type: NavigationActionType.SET_CURRENT_ROUTE, payload: { route } }) as const;
export const setCurrentBottomNavRoute = (route: string) =>
  ({ type: NavigationActionType.SET_CURRENT_BOTTOM_NAV_ROUTE, payload: { route } }) as const;
