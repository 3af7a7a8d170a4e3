import { NavigationActionType } from './types';

export { NavigationActionType };

/** The navigation container can be used. */
export const onNavigationReady = () => ({ type: NavigationActionType.ON_NAVIGATION_READY }) as const;
/** The signed-in part of the app has mounted. */
export const mainNavigatorReady = () => ({ type: NavigationActionType.MAIN_NAVIGATOR_READY }) as const;
export const setCurrentRoute = (route: string) =>
  ({ type: NavigationActionType.SET_CURRENT_ROUTE, payload: { route } }) as const;
export const setCurrentBottomNavRoute = (route: string) =>
  ({ type: NavigationActionType.SET_CURRENT_BOTTOM_NAV_ROUTE, payload: { route } }) as const;
