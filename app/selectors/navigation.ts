import type { RootState } from '~/store/types';

export const selectNavigationState = (state: RootState) => state.navigation;
export const selectCurrentRoute = (state: RootState) => state.navigation.currentRoute;
export const selectCurrentBottomNavRoute = (state: RootState) => state.navigation.currentBottomNavRoute;
export { selectCurrentBottomNavRoute as getCurrentBottomNavRoute, selectCurrentRoute as getCurrentRoute };
