/*
 * Reads the user's region, the countries, tokens, payment methods, orders and providers for buying
 * and selling crypto. The selectors get their data through one private selector, which substitutes
 * a default state while the controller has none. The provider list also depends on an API key from
 * the feature flags, so it is memoised on both inputs.
 */
import {
  getDefaultRampsControllerState,
  isNativeProvider,
  type RampsControllerState,
  type RampsOrder,
} from '@nembra/ramps-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectDepositProviderApiKey } from './featureFlagController/deposit';

let atRest: RampsControllerState | undefined;
const selectRampsControllerState = (state: RootState): RampsControllerState => {
  // Built on first use and then kept, so that repeated calls return the same object and do not
  // look like a state change.
  atRest ??= getDefaultRampsControllerState();
  return state.engine.backgroundState.RampsController ?? atRest;
};

/**
 * One shared array, since a new one per call would make subscribers render again.
 */
const NO_ORDERS: RampsOrder[] = [];

export const selectUserRegion = (state: RootState) => selectRampsControllerState(state).userRegion;
export const selectCountries = (state: RootState) => selectRampsControllerState(state).countries;
export const selectTokens = (state: RootState) => selectRampsControllerState(state).tokens;
export const selectPaymentMethods = (state: RootState) => selectRampsControllerState(state).paymentMethods;
export const selectRampsOrders = (state: RootState) => selectRampsControllerState(state).orders ?? NO_ORDERS;

export const selectIsSignedInToNativeProvider = (state: RootState) =>
  selectRampsControllerState(state).nativeProviders.transak.isAuthenticated;

/**
 * The available providers. The native provider is left out without its API key, because all its requests would fail.
 */
export const selectProviders = createSelector(
  [(state: RootState) => selectRampsControllerState(state).providers, selectDepositProviderApiKey],
  (providers, providerApiKey) =>
    providerApiKey ? providers : { ...providers, data: providers.data.filter((one) => !isNativeProvider(one)) },
);
