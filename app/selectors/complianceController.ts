import {
  type ComplianceControllerState,
  selectAreAnyWalletsBlocked as selectAreAnyBlocked,
  selectIsWalletBlocked as selectIsBlocked,
} from '@nembra/compliance-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { FeatureFlagNames, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './featureFlagController';

type Selector = (state: RootState) => boolean;

const NO_STATUSES: ComplianceControllerState['walletComplianceStatusMap'] = Object.freeze({});

const selectComplianceController = (state: RootState) => state.engine.backgroundState.ComplianceController;

// Reuse the selectors: a new one for each render would cause endless renders.
const selectorsByAddress = new Map<string, Selector>();
const selectorsByAddresses = new Map<string, Selector>();

export const selectIsWalletBlocked = (address: string): Selector =>
  remember(selectorsByAddress, address, () => selectIsBlocked(address));

export const selectAreAnyWalletsBlocked = (addresses: readonly string[]): Selector => {
  const key = [...addresses].sort((left, right) => left.localeCompare(right)).join(',');
  return remember(selectorsByAddresses, key, () => selectAreAnyBlocked(addresses));
};

export const selectWalletComplianceStatusMap = (state: RootState) =>
  selectComplianceController(state)?.walletComplianceStatusMap ?? NO_STATUSES;

export const selectComplianceLastCheckedAt = (state: RootState) =>
  selectComplianceController(state)?.lastCheckedAt ?? null;

export function selectComplianceEnabled(state: RootState): boolean {
  const flag = selectRemoteFeatureFlags(state)[FeatureFlagNames.complianceEnabled];
  return typeof flag === 'boolean' ? flag : (validatedVersionGatedFeatureFlag(flag) ?? false);
}

function remember(
  known: Map<string, Selector>,
  key: string,
  make: () => (state: ComplianceControllerState) => boolean,
): Selector {
  const found = known.get(key);
  if (found) return found;
  const isBlocked = make();
  const selector = createSelector([selectComplianceController], (state) => (state ? isBlocked(state) : false));
  known.set(key, selector);
  return selector;
}
