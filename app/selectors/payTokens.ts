import { type AggregatedAsset, getAssetsByAccountGroup } from '@nembra/asset-views';
import {
  getNativeTokenAddress,
  type Hex,
  isEvmAccountType,
  isNonEvmChainId,
  isSameHex,
  SPOT_PRICES_SUPPORT_INFO,
} from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectAccountWallets } from '~/selectors/accountTreeController';
import { getStateForAssetSelector } from '~/selectors/assets/assetList';
import { selectBalanceStatus } from '~/selectors/assets/assetsState';
import { selectShownChainIds } from '~/selectors/assets/holdingsStatus';
import { selectConversionRateBySymbol } from '~/selectors/currencyRateController';
import { selectStablecoins } from '~/selectors/featureFlagController/pay';
import type { RootState } from '~/store/types';
import { isTestNet } from '~/util/networks';
import { isTokenOf, type PayTokenReference, type TokensByChain } from '~/util/pay';

/** A token of an account, in the form of pay records. */
export type PayToken = PayTokenReference & {
  address: Hex;
  chainId: Hex;
  symbol: string;
  name: string;
  decimals: number;
  image?: string;
  /** In whole tokens. */
  balance: string;
  isNative: boolean;
  /** The balance's value in US dollars. Undefined without a price. */
  balanceUsd?: number;
};

/** All tokens with which an EVM account can pay, most valuable first. */
export const selectPayTokens = createSelector(
  [
    getStateForAssetSelector,
    selectAccountWallets,
    selectInternalAccountsById,
    selectStablecoins,
    (state: RootState) => selectConversionRateBySymbol(state, 'usd'),
    (_state: RootState, address: string | undefined) => address,
  ],
  (assets, wallets, accounts, stablecoins, dollarRate, address): PayToken[] => {
    const account = Object.values(accounts).find((known) => isSameHex(known.address, address));
    const group = wallets
      .flatMap(({ groups }) => Object.values(groups))
      .find(({ accounts: ids }) => account && ids.some((id) => id === account.id));
    if (!account || !group) return [];
    return Object.values(getAssetsByAccountGroup(assets, [group.id])[group.id] ?? {})
      .flat()
      .filter(
        ({ accountId, accountType, balance, chainId, isStaked }) =>
          accountId === account.id &&
          isEvmAccountType(accountType) &&
          !isStaked &&
          !isTestNet(chainId) &&
          Number(balance) > 0,
      )
      .map((asset) => toPayToken(asset, stablecoins, dollarRate))
      .sort((left, right) => (right.balanceUsd ?? 0) - (left.balanceUsd ?? 0));
  },
);

/**
 * Whether the list of an EVM account's pay tokens is complete: every network has loaded or failed, and no native coin
 * is waiting for its price. Coins of chains without prices are ignored, since they never get one and cannot pay.
 */
export function selectArePayTokensRead(state: RootState, address: string | undefined): boolean {
  const account = Object.values(selectInternalAccountsById(state)).find((known) => isSameHex(known.address, address));
  const statuses = account && selectBalanceStatus(state)[account.id];
  return (
    selectShownChainIds(state).every((chainId) => isNonEvmChainId(chainId) || statuses?.[chainId]) &&
    !selectPayTokens(state, address).some(
      ({ balanceUsd, chainId, isNative }) =>
        isNative && balanceUsd === undefined && chainId in SPOT_PRICES_SUPPORT_INFO,
    )
  );
}

function toPayToken(
  { address, balance, chainId, decimals, fiat, image, isNative, name, symbol }: AggregatedAsset,
  stablecoins: TokensByChain,
  dollarRate: number,
): PayToken {
  const token = { address: isNative || !address ? getNativeTokenAddress(chainId) : address, chainId: chainId as Hex };
  const worth = fiat && dollarRate ? fiat.balance / dollarRate : undefined;
  return {
    ...token,
    symbol,
    name,
    decimals,
    image,
    balance,
    isNative,
    balanceUsd: isTokenOf(stablecoins, token) ? Number(balance) : worth,
  };
}
