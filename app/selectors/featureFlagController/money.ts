import { isObject } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { isMoneyAccountEnabled } from '~/util/money';
import { createGateSelector, selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';

const NO_COUNTRIES: readonly string[] = Object.freeze([]);

/** Reads a flag of the form `{ "blockedRegions": ["GB", ...] }`. */
const selectBlockedRegions = (key: string) =>
  createSelector([(state: RootState) => selectRemoteFeatureFlags(state)[key]], (flag): readonly string[] => {
    const regions = isObject(flag) ? flag.blockedRegions : undefined;
    return Array.isArray(regions)
      ? regions.filter((region): region is string => typeof region === 'string')
      : NO_COUNTRIES;
  });

export const selectMoneyEnableMoneyAccountFlag = (state: RootState): boolean =>
  isMoneyAccountEnabled(selectRemoteFeatureFlags(state));
export const selectMoneyAccountDepositEnabledFlag = createGateSelector('moneyAccountDepositEnabled');
export const selectMoneyAccountWithdrawEnabledFlag = createGateSelector('moneyAccountWithdrawEnabled');
/** Whether the screen with all cash tokens is available. */
export const selectMoneyHubEnabledFlag = createGateSelector('moneyHubEnabled');
export const selectMoneyFirstTimeDepositAnimationEnabledFlag = createGateSelector(
  'moneyFirstTimeDepositAnimationEnabled',
);
export const selectMoneyEnableActivityDetailsBlockexplorerLinkFlag = createGateSelector(
  'moneyEnableActivityDetailsBlockexplorerLink',
);

/** The countries without money accounts. An entry matches all country codes that begin with it. */
export const selectMoneyAccountGeoBlockedCountries = selectBlockedRegions('moneyAccountGeoBlockedCountries');
export const selectKusdConversionBlockedCountries = selectBlockedRegions('kusdConversionGeoBlockedCountries');

/** The smallest balance, in US dollars, that is offered as the source of a deposit. */
export const selectMoneyDepositMinBalanceUsd = (state: RootState): number => {
  const least = selectRemoteFeatureFlags(state).moneyDepositMinBalanceUsd;
  return typeof least === 'number' && least >= 0 ? least : 0.01;
};
