import { isObject } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { createGateSelector } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

type DepositConfig = {
  providerApiKey?: string;
  providerFrontendAuth?: unknown;
  minimumVersion?: string;
  active?: boolean;
  entrypoints?: { walletActions?: boolean };
  features?: Record<string, unknown>;
};

const NO_CONFIG: DepositConfig = Object.freeze({});
const NO_FEATURES: Record<string, unknown> = Object.freeze({});

export const selectDepositConfig = createSelector(
  [selectRemoteFeatureFlags],
  ({ depositConfig }): DepositConfig => (isObject(depositConfig) ? (depositConfig as DepositConfig) : NO_CONFIG),
);

/** The native provider's API key. Its only source is the remote flag. */
export const selectDepositProviderApiKey = (state: RootState) => selectDepositConfig(state).providerApiKey ?? null;
export const selectDepositProviderFrontendAuth = (state: RootState) =>
  selectDepositConfig(state).providerFrontendAuth ?? null;
export const selectDepositMinimumVersionFlag = (state: RootState) => selectDepositConfig(state).minimumVersion ?? null;
export const selectDepositActiveFlag = (state: RootState) => selectDepositConfig(state).active ?? false;
export const selectDepositEntrypoints = (state: RootState) => selectDepositConfig(state).entrypoints;
export const selectDepositEntrypointWalletActions = (state: RootState) =>
  selectDepositEntrypoints(state)?.walletActions ?? false;
export const selectDepositFeatures = (state: RootState) => selectDepositConfig(state).features ?? NO_FEATURES;

/** Whether the on-ramp API, and not the app, builds the URL of the payment widget. */
export const selectRampsTransakWidgetUrlProxyEnabled = createGateSelector('rampsTransakWidgetUrlProxy');
