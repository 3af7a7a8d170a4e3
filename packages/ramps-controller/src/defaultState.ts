import type { RampsControllerState, ResourceState } from './types';

const atRest = { isLoading: false, error: null } as const;
const nothing: ResourceState<null> = { data: null, ...atRest };

export function getDefaultRampsControllerState(): RampsControllerState {
  return {
    userRegion: null,
    countries: { data: [], ...atRest },
    ...getDefaultRegionResources(),
    requests: {},
    nativeProviders: { transak: getDefaultTransakState() },
    orders: [],
    providerAutoSelected: false,
  };
}

/** The state that a change of region resets. */
export function getDefaultRegionResources(): Pick<RampsControllerState, 'providers' | 'tokens' | 'paymentMethods'> {
  return {
    providers: { data: [], selected: null, ...atRest },
    tokens: { data: null, selected: null, ...atRest },
    paymentMethods: { data: [], selected: null, ...atRest },
  };
}

export function getDefaultTransakState(): RampsControllerState['nativeProviders']['transak'] {
  return { isAuthenticated: false, userDetails: nothing, buyQuote: nothing, kycRequirement: nothing };
}
