export {
  getCurrentBottomNavRoute,
  getCurrentRoute,
  selectCurrentBottomNavRoute,
  selectCurrentRoute,
  selectNavigationState,
} from '~/selectors/navigation';
export { initialNavigationState, navigationReducer } from './navigationReducer';
export type * from './types';
