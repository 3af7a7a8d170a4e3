import {
  connectivityControllerSelectors,
  getDefaultConnectivityControllerState,
} from '@nembra/connectivity-controller';
import type { RootState } from '~/store/types';

const initialState = getDefaultConnectivityControllerState();

export const selectIsOffline = (state: RootState) =>
  connectivityControllerSelectors.selectIsOffline(state.engine.backgroundState.ConnectivityController ?? initialState);
