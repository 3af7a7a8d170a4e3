import { buildCardResidencyRegion, FundingStatus, isCardResidencyInBlockedRegions } from '@nembra/card-controller';
import {
  selectCardFeatureFlag,
  selectCardFundingTokens,
  selectCardHomeData,
  selectCardHomeDataStatus,
  selectHasCardholderAccounts,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';
import {
  selectMoneyAccountGeoBlockedCountries,
  selectMoneyEnableMoneyAccountFlag,
} from '~/selectors/featureFlagController/money';
import { selectMoneyAccountVaultConfig, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import type { RootState } from '~/store/types';
import { deriveMoneyNembraCardMode } from './deriveMoneyNembraCardMode';

/** Whether the card pays from the money account. */
export const selectIsCardLinkedToMoneyAccount = (state: RootState): boolean =>
  selectCardFundingTokens(state).some(
    ({ isMoneyAccountEntry, fundingStatus }) => isMoneyAccountEntry && fundingStatus !== FundingStatus.NotEnabled,
  );

export const selectIsResidencyBlocked = (state: RootState): boolean => {
  const { countryOfResidence, usState } = selectCardHomeData(state)?.account ?? {};
  return isCardResidencyInBlockedRegions(
    buildCardResidencyRegion(countryOfResidence, usState),
    selectMoneyAccountGeoBlockedCountries(state),
  );
};

export function selectMoneyNembraCardMode(state: RootState) {
  if (!selectCardFeatureFlag(state)) return undefined;
  const isCardAuthenticated = selectIsCardAuthenticated(state);
  const status = selectCardHomeDataStatus(state);
  const isMoneyAccountVisible = selectMoneyEnableMoneyAccountFlag(state);
  const hasMoneyAccountBaseRequirements =
    isMoneyAccountVisible &&
    selectPrimaryMoneyAccount(state) !== undefined &&
    selectMoneyAccountVaultConfig(state) !== undefined;
  const home = selectCardHomeData(state);
  return deriveMoneyNembraCardMode({
    isCardStateResolved: !isCardAuthenticated || home !== null || status === 'error',
    isCardLinkedToMoneyAccount: selectIsCardLinkedToMoneyAccount(state),
    isCardholder: selectHasCardholderAccounts(state) || Boolean(home?.card),
    isCardAuthenticated,
    isCardVerified: home?.account?.verificationStatus === 'VERIFIED',
    isResidencyBlocked: selectIsResidencyBlocked(state),
    isMoneyAccountVisible,
    hasMoneyAccountBaseRequirements,
    hasMoneyAccountRequirements: hasMoneyAccountBaseRequirements,
  });
}
