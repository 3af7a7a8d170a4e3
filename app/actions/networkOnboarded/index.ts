import type { NetworkOnboardedState } from '~/reducers/networkOnboarded/types';

export const showNetworkOnboardingAction = (networkState: NetworkOnboardedState['networkState']) =>
  ({ type: 'SHOW_NETWORK_ONBOARDING', ...networkState }) as const;

export const networkSwitched = (switchedNetwork: NetworkOnboardedState['switchedNetwork']) =>
  ({ type: 'NETWORK_SWITCHED', ...switchedNetwork }) as const;

/** Records that the user has seen the introduction of a chain. */
export const onboardNetworkAction = (chainId: string) => ({ type: 'NETWORK_ONBOARDED', payload: chainId }) as const;
