import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { NavigationState } from './types';

export const initialNavigationState: NavigationState = {
  currentRoute: 'WalletView',
  currentBottomNavRoute: 'Wallet',
};

export const navigationReducer = createSliceReducer<
  NavigationState,
  CreatedActions<typeof import('~/actions/navigation')>
>(initialNavigationState, {
  SET_CURRENT_ROUTE: ({ payload }) => ({ currentRoute: payload.route }),
  SET_CURRENT_BOTTOM_NAV_ROUTE: ({ payload }) => ({ currentBottomNavRoute: payload.route }),
});
