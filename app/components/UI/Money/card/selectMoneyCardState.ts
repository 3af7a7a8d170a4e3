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

/** Whether the card's issuer accepts the money account as a source of payments. It is known only after the sign-in. */
export const selectCanCardUseMoneyAccount = (state: RootState): boolean =>
  selectCardFundingTokens(state).some(({ isMoneyAccountEntry }) => isMoneyAccountEntry);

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
  const isCardStateResolved = !isCardAuthenticated || home !== null || status === 'error';
  // Otherwise the section would offer a link that some issuers do not have.
  if (isCardAuthenticated && isCardStateResolved && !selectCanCardUseMoneyAccount(state)) return undefined;
  return deriveMoneyNembraCardMode({
    isCardStateResolved,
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
