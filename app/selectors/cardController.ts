import {
  buildDelegationTokenList,
  type CardControllerState,
  type CardFundingToken,
  type CardLocation,
  getDefaultCardControllerState,
  getSupportedTokensByChainId,
  type OpenCardOrder,
  type OpenCardPayouts,
  readCardFeatureFlag,
  sortCardFundingTokens,
  toCardFundingToken,
} from '@nembra/card-controller';
import { isSameAddress, SolScope } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { isMoneyAccountEntry } from '~/util/money';
import {
  selectSelectedAccountGroupEvmInternalAccount,
  selectSelectedInternalAccountByScope,
} from './accountTreeController';
import { selectRemoteFeatureFlags } from './featureFlagController';
import { selectIsUserInUS } from './geolocationController';
import { selectPrimaryMoneyAccount } from './moneyAccountController';
import { selectBasicFunctionalityEnabled } from './settings';

let atRest: CardControllerState | undefined;
const selectCardControllerState = (state: RootState): CardControllerState => {
  atRest ??= getDefaultCardControllerState();
  return state.engine.backgroundState.CardController ?? atRest;
};

const NO_TOKENS: CardFundingToken[] = [];

/** Undefined while the card is not offered. */
export const selectCardFeatureFlag = createSelector([selectRemoteFeatureFlags], readCardFeatureFlag);

export const selectIsCardAuthenticated = (state: RootState) => selectCardControllerState(state).isAuthenticated;
export const selectHasCardholderAccounts = (state: RootState) =>
  selectCardControllerState(state).cardholderAccounts.length > 0;
/**
 * Whether the app shows an entry to the card. Cardholders keep it even without basic functionality, so that they can
 * freeze the card.
 */
export const selectIsCardOffered = (state: RootState): boolean =>
  selectCardFeatureFlag(state) !== undefined ||
  (!selectBasicFunctionalityEnabled(state) && selectIsCardAuthenticated(state));
export const selectCardActiveProviderId = (state: RootState) => selectCardControllerState(state).activeProviderId;
export const selectCardUserLocation = (state: RootState): CardLocation | undefined => {
  const { activeProviderId, providerData } = selectCardControllerState(state);
  return activeProviderId ? providerData[activeProviderId]?.location : undefined;
};
/** The account with which the user has signed in to the card, if its issuer uses one. */
export const selectCardAccountAddress = (state: RootState): string | undefined => {
  const { activeProviderId, providerData } = selectCardControllerState(state);
  return activeProviderId ? providerData[activeProviderId]?.accountAddress : undefined;
};
/** The approval that is still unconfirmed on the chain or by the card's issuer. */
export const selectWaitingCardApprovalId = (state: RootState): string | undefined => {
  const { activeProviderId, providerData } = selectCardControllerState(state);
  return activeProviderId ? providerData[activeProviderId]?.pendingFunding?.actionId : undefined;
};
/** The card's order that is not known to be paid. */
export const selectOpenCardOrder = (state: RootState): OpenCardOrder | undefined => {
  const { activeProviderId, providerData } = selectCardControllerState(state);
  return activeProviderId ? providerData[activeProviderId]?.openOrder : undefined;
};
/** The payouts that may or may not have reached the card's issuer. */
export const selectOpenCardPayouts = (state: RootState): OpenCardPayouts | undefined => {
  const { activeProviderId, providerData } = selectCardControllerState(state);
  return activeProviderId ? providerData[activeProviderId]?.openPayouts : undefined;
};
export const selectCardHomeData = (state: RootState) => selectCardControllerState(state).cardHomeData;
export const selectCardHomeDataStatus = (state: RootState) => selectCardControllerState(state).cardHomeDataStatus;
export const selectCardHomeDataReadAt = (state: RootState) => selectCardControllerState(state).cardHomeDataReadAt;

/** The tokens that the card spends, and those that it could spend from the selected account. */
export const selectCardFundingTokens = createSelector(
  [
    selectCardHomeData,
    (state: RootState) => selectSelectedAccountGroupEvmInternalAccount(state)?.address,
    (state: RootState) => selectSelectedInternalAccountByScope(state)(SolScope.Mainnet)?.address,
    selectCardFeatureFlag,
    (state: RootState) => selectPrimaryMoneyAccount(state)?.address,
  ],
  (home, walletAddress, solanaAddress, flag, moneyAddress) => {
    const ownerOn = (token: Pick<CardFundingToken, 'caipChainId' | 'symbol'>) => {
      if (isMoneyAccountEntry(token)) return moneyAddress;
      return token.caipChainId === SolScope.Mainnet ? solanaAddress : walletAddress;
    };
    const isOwn = (owner: string) =>
      [walletAddress, solanaAddress, moneyAddress].some((own) => own !== undefined && isSameAddress(owner, own));
    const held = (home?.fundingAssets ?? [])
      .filter(({ status, walletAddress: owner }) => !walletAddress || status !== 'inactive' || !owner || isOwn(owner))
      .map((asset) => {
        // The card may spend from a money account of another recovery phrase, which is not this wallet's money account.
        const { walletAddress: owner } = asset;
        const isForeign = Boolean(owner && moneyAddress) && !isSameAddress(owner, moneyAddress as string);
        const isMoney = !isForeign && isMoneyAccountEntry({ caipChainId: asset.chainId, symbol: asset.symbol });
        return toCardFundingToken(asset, isMoney);
      });
    if (!walletAddress) return held.length > 0 ? held : NO_TOKENS;

    const toKey = ({ address, caipChainId }: CardFundingToken) => `${address.toLowerCase()}-${caipChainId}`;
    const ownKeys = new Set(held.filter((token) => isOwn(token.walletAddress)).map(toKey));
    const candidates = buildDelegationTokenList({
      delegationSettings: home?.delegationSettings ?? null,
      getSupportedTokens: (chainId) => getSupportedTokensByChainId(flag, chainId),
      enforceSupportList: true,
    }).filter((token) => !ownKeys.has(toKey(token)));
    const options = candidates.flatMap((token) => {
      const owner = ownerOn(token);
      const isMoney = isMoneyAccountEntry(token);
      return owner === undefined ? [] : { ...token, walletAddress: owner, isMoneyAccountEntry: isMoney };
    });
    const tokens = [...held, ...options];
    return tokens.length > 0 ? sortCardFundingTokens(tokens) : NO_TOKENS;
  },
);

/** Whether the user is in the USA and has no known card. */
export const selectIsUsUnauthenticatedNonCardholder = (state: RootState): boolean =>
  selectIsUserInUS(state) && !selectIsCardAuthenticated(state) && !selectHasCardholderAccounts(state);
