/*
 * Decides where a deposit is offered: on a token's page and in the earn banner.
 * useMoneyCtaAllowlistState gathers flags, account state and the configured tokens from the store,
 * and both visibility hooks hand that state to isOfferedFor. Each result is then combined with the
 * flag of its own placement, and the button beside the balance must also pass the balance checks.
 */
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectMoneyDepositMinBalanceUsd } from '~/selectors/featureFlagController/money';
import {
  selectMoneyAssetOverviewBalanceCtaEnabledFlag,
  selectMoneyAssetOverviewFooterCtaEnabledFlag,
  selectMoneyDepositCtaTokens,
  selectMoneyEarnBannerEnabledFlag,
} from '~/selectors/featureFlagController/moneyCtas';
import { selectIsMoneyAccountReady } from '~/selectors/moneyAccountController';
import { selectIsMoneyAccountGeoEligible } from '~/selectors/moneyAccountEligibility';
import { isTokenBlocked } from '~/util/pay';
import { getTokenKey, selectMoneyDepositBlockedTokens } from './eligibleAssets';

type CtaAsset = { address?: string; chainId?: string };

/** The state that decides where a money account deposit is offered. */
export function useMoneyCtaAllowlistState() {
  // The set is rebuilt when this object changes, not on each render, so callbacks that depend on
  // the set can keep their identity. Its keys come from getTokenKey, as do the lookups, so letter
  // case and the chain id format do not affect a match.
  const tokens = useSelector(selectMoneyDepositCtaTokens);
  return {
    configuredCtaTokenKeys: useMemo(
      () =>
        new Set(
          Object.entries(tokens).flatMap(([chainId, addresses]) =>
            addresses.map((address) => getTokenKey({ address, chainId })),
          ),
        ),
      [tokens],
    ),
    depositBlockedConfig: useSelector(selectMoneyDepositBlockedTokens),
    isAssetOverviewBalanceCtaEnabled: useSelector(selectMoneyAssetOverviewBalanceCtaEnabledFlag),
    isAssetOverviewFooterCtaEnabled: useSelector(selectMoneyAssetOverviewFooterCtaEnabledFlag),
    isGeoEligible: useSelector(selectIsMoneyAccountGeoEligible),
    isMoneyAccountReady: useSelector(selectIsMoneyAccountReady),
    minDepositBalanceUsd: useSelector(selectMoneyDepositMinBalanceUsd),
  };
}

/** Which deposit buttons a token's page shows. Only the one beside the balance needs a balance to deposit. */
export function useMoneyAssetOverviewCtaVisibility(asset: CtaAsset, hasBalance: boolean, balanceUsd: number) {
  const state = useMoneyCtaAllowlistState();
  const isOffered = isOfferedFor(asset, state);
  // The minimum is inclusive: with a minimum of 5, a balance of 5 passes and 4.99 does not. The
  // finite check is needed for Infinity, which would pass the comparison. isWhole stands before
  // isTokenBlocked because it narrows the asset to one with both address and chain id.
  const canDeposit =
    hasBalance &&
    Number.isFinite(balanceUsd) &&
    balanceUsd >= state.minDepositBalanceUsd &&
    isWhole(asset) &&
    !isTokenBlocked(asset, state.depositBlockedConfig);
  return {
    isBalanceCtaEligible: state.isAssetOverviewBalanceCtaEnabled && isOffered && canDeposit,
    isFooterCtaEligible: state.isAssetOverviewFooterCtaEnabled && isOffered,
  };
}

export function useMoneyCtaVisibility() {
  const state = useMoneyCtaAllowlistState();
  // The three values are taken out so that the callback can depend on them singly. The state
  // object is new on every render and would defeat useCallback as a dependency.
  const { configuredCtaTokenKeys, isGeoEligible, isMoneyAccountReady } = state;
  const isEnabled = useSelector(selectMoneyEarnBannerEnabledFlag);
  return {
    shouldShowMoneyEarnBanner: useCallback(
      (asset: CtaAsset) =>
        isEnabled && isOfferedFor(asset, { configuredCtaTokenKeys, isGeoEligible, isMoneyAccountReady }),
      [isEnabled, configuredCtaTokenKeys, isGeoEligible, isMoneyAccountReady],
    ),
  };
}

type Offer = Pick<
  ReturnType<typeof useMoneyCtaAllowlistState>,
  'configuredCtaTokenKeys' | 'isGeoEligible' | 'isMoneyAccountReady'
>;

/**
 * isWhole must come before getTokenKey, which calls toLowerCase on the address and would throw if
 * it were undefined.
 */
const isOfferedFor = (asset: CtaAsset, { configuredCtaTokenKeys, isGeoEligible, isMoneyAccountReady }: Offer) =>
  isGeoEligible && isMoneyAccountReady && isWhole(asset) && configuredCtaTokenKeys.has(getTokenKey(asset));

/** Only EVM tokens have an address of this form. */
const isWhole = (asset: CtaAsset): asset is Required<CtaAsset> =>
  Boolean(asset.chainId) && /^0x[\da-f]{40}$/i.test(asset.address ?? '');
