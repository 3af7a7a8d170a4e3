import {
  getDefaultNetworkConnectionBannerControllerState,
  networkConnectionBannerControllerSelectors as selectors,
} from '@nembra/network-connection-banner-controller';
import type { RootState } from '~/store/types';

const initialState = getDefaultNetworkConnectionBannerControllerState();

const selectState = (state: RootState) =>
  state.engine.backgroundState.NetworkConnectionBannerController ?? initialState;

export const selectNetworkConnectionBannerStatus = (state: RootState) =>
  selectors.selectNetworkConnectionBannerStatus(selectState(state));
export const selectNetworkConnectionBannerNetwork = (state: RootState) =>
  selectors.selectNetworkConnectionBannerNetwork(selectState(state));
export const selectIsNetworkConnectionBannerVisible = (state: RootState) =>
  selectors.selectIsNetworkConnectionBannerVisible(selectState(state));
