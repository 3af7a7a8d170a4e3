import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { NetworkOnboardedState } from './types';

const NOTHING_DUE = { showNetworkOnboarding: false, nativeToken: '', networkType: '', networkUrl: '' };

export const networkOnboardReducer = createSliceReducer<
  NetworkOnboardedState,
  CreatedActions<typeof import('~/actions/networkOnboarded')>
>(
  { networkOnboardedState: {}, networkState: NOTHING_DUE, switchedNetwork: { networkUrl: '', networkStatus: false } },
  {
    SHOW_NETWORK_ONBOARDING: ({ showNetworkOnboarding, nativeToken, networkType, networkUrl }) => ({
      networkState: { showNetworkOnboarding, nativeToken, networkType, networkUrl },
    }),
    NETWORK_SWITCHED: ({ networkUrl, networkStatus }) => ({ switchedNetwork: { networkUrl, networkStatus } }),
    NETWORK_ONBOARDED: ({ payload }, { networkOnboardedState }) => ({
      networkState: NOTHING_DUE,
      networkOnboardedState: { ...networkOnboardedState, [payload]: true },
    }),
  },
);
