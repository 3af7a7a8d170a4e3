import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';

export const selectNavigationState = (state: RootState) => state.navigation;
export const selectCurrentRoute = (state: RootState) => state.navigation.currentRoute;
export const selectCurrentBottomNavRoute = (state: RootState) => state.navigation.currentBottomNavRoute;
/** Whether the lock screen covers the app. */
export const selectIsCovered = (state: RootState) => selectCurrentRoute(state) === RouteNames.LOCK_SCREEN;
export { selectCurrentBottomNavRoute as getCurrentBottomNavRoute, selectCurrentRoute as getCurrentRoute };
