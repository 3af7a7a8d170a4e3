/*
 * Sets for each field of the assets state where it may be stored, logged or shown, and builds the
 * state to start from, with or without stored data.
 */
import type { StateMetadata } from '@nembra/controller-host';
import { entriesOf } from '@nembra/primitives';
import type { AssetsControllerState } from './types';

// Balances are private, so they stay out of the logs that leave the phone.
const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };

export const metadata: StateMetadata<AssetsControllerState> = {
  assetsBalance: kept,
  assetsInfo: kept,
  assetsPrice: kept,
  customAssets: kept,
  assetPreferences: kept,
  selectedCurrency: { ...kept, includeInStateLogs: true, includeInDebugSnapshot: true },
  balanceStatus: { ...kept, persist: false },
  staleBalances: { ...kept, persist: false },
  stalePrices: { ...kept, persist: false },
};

export const getDefaultAssetsControllerState = (): AssetsControllerState => ({
  assetsBalance: {},
  assetsInfo: {},
  assetsPrice: {},
  customAssets: {},
  assetPreferences: {},
  selectedCurrency: 'usd',
  balanceStatus: {},
  staleBalances: {},
  stalePrices: [],
});

export function toStartingState(stored: Partial<AssetsControllerState> | undefined): AssetsControllerState {
  // Stored fields win over the defaults, and a field that the stored data lacks gets its default.
  const state = { ...getDefaultAssetsControllerState(), ...stored };
  // With 'eur' selected, a stored price in 'usd' is dropped, because its number would otherwise be
  // taken for euros.
  const prices = entriesOf(state.assetsPrice).filter(([, { currency }]) => currency === state.selectedCurrency);
  // The status fields start empty even if the stored data has them, in line with persist: false
  // above.
  return { ...state, assetsPrice: Object.fromEntries(prices), balanceStatus: {}, staleBalances: {}, stalePrices: [] };
}
