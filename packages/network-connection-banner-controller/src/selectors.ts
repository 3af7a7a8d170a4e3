import type { NetworkConnectionBannerControllerState as State } from './types';

export const networkConnectionBannerControllerSelectors = {
  selectNetworkConnectionBannerStatus: (state: State) => state.networkConnectionBannerStatus,
  selectNetworkConnectionBannerNetwork: (state: State) => state.networkConnectionBannerNetwork,
  selectIsNetworkConnectionBannerVisible: (state: State) => state.networkConnectionBannerStatus !== 'available',
};
