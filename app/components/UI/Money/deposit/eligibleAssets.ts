/*
 * Works out which of the user's assets can fund a money account deposit, and whether the fee for a
 * given pay token is subsidized. The eligible list starts from the selected account group's
 * assets, drops what is not EVM, not held, blocked or below the minimum, and sorts the rest by
 * worth. getTokenKey and the blocked-token selector are exported so that other deposit code
 * compares tokens by the same rules.
 */
import type { AggregatedAsset } from '@nembra/asset-views';
import { CHAIN_IDS, isSameHex, safeFormatChainIdToHex } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { createSelector } from 'reselect';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { createDeepEqualSelector } from '~/selectors/createDeepEqualSelector';
import { selectConversionRateBySymbol } from '~/selectors/currencyRateController';
import { selectMoneyDepositMinBalanceUsd } from '~/selectors/featureFlagController/money';
import { getBlockedTokensForTransactionType, selectNembraPayTokensFlags } from '~/selectors/featureFlagController/pay';
import type { RootState } from '~/store/types';
import {
  isSubsidizedRoute,
  isTokenBlocked,
  type PayTokenReference,
  type SubsidizedRoutes,
  type TokensByChain,
} from '~/util/pay';

export type MoneyDepositAsset = Pick<AggregatedAsset, 'accountType' | 'chainId' | 'fiat' | 'rawBalance'> & {
  address?: string;
};

/** Identifies a token by chain and address, for hex and CAIP chain ids. */
export const getTokenKey = ({ address, chainId }: PayTokenReference): string =>
  `${safeFormatChainIdToHex(chainId).toLowerCase()}-${address.toLowerCase()}`;

/** Assets that can be deposited into the money account, most valuable first. `minBalance` is in the user's currency. */
export function filterMoneyDepositEligibleAssets<Asset extends MoneyDepositAsset>(
  assets: readonly Asset[],
  blockedConfig: TokensByChain,
  minBalance: number,
): (Asset & { address: string })[] {
  // A missing fiat balance becomes NaN rather than 0, so a token without a known worth is left out
  // even when the minimum is 0.
  const worthOf = ({ fiat }: MoneyDepositAsset) => Number(fiat?.balance ?? Number.NaN);
  // Both filters run before the sort. They return new arrays, so sorting in place leaves the
  // caller's list alone, and they remove NaN, which would make the subtraction in the comparator
  // meaningless.
  return assets
    .filter(isEvmAsset)
    .filter((asset) => {
      const worth = worthOf(asset);
      // Either sign of ownership is enough. A raw balance of '0x5' with a worth of 0 counts as
      // held: it passes when the minimum is 0 and fails when the minimum is 1. With '0x0' and a
      // worth of 0 the asset is dropped in both cases.
      const isHeld = worth > 0 || (Boolean(asset.rawBalance) && asset.rawBalance !== '0x0');
      return isHeld && !isTokenBlocked(asset, blockedConfig) && Number.isFinite(worth) && worth >= minBalance;
    })
    .sort((a, b) => worthOf(b) - worthOf(a));
}

/**
 * Narrows the address to a string, which the later steps rely on. `eip155:` is the CAIP namespace
 * of EVM chains.
 */
const isEvmAsset = <Asset extends MoneyDepositAsset>(asset: Asset): asset is Asset & { address: string } =>
  Boolean(asset.address) && Boolean(asset.chainId) && asset.accountType.startsWith('eip155:');

export const selectMoneyDepositBlockedTokens = createSelector([selectNembraPayTokensFlags], ({ blockedTokens }) =>
  getBlockedTokensForTransactionType(blockedTokens, TransactionType.moneyAccountDeposit),
);

/** The flag is in dollars, the balances are in the user's currency. Without an exchange rate the minimum is 0. */
export const selectMoneyDepositMinBalance = (state: RootState): number =>
  selectMoneyDepositMinBalanceUsd(state) * selectConversionRateBySymbol(state, 'usd');

/**
 * The assets of all chains are flattened into one list first, so the order by worth runs across
 * chains and not within each.
 */
export const selectMoneyDepositEligibleAssets = createDeepEqualSelector(
  [selectAssetsBySelectedAccountGroup, selectMoneyDepositBlockedTokens, selectMoneyDepositMinBalance],
  (assets, blocked, minBalance) => filterMoneyDepositEligibleAssets(Object.values(assets).flat(), blocked, minBalance),
);

/** Whether the fee of a deposit paid with this token is subsidized. */
export function isMoneyDepositFeeSubsidized(routes: SubsidizedRoutes, payToken: Partial<PayTokenReference>): boolean {
  const { address, chainId } = payToken;
  // Without both parts no route can be looked up, so an incomplete token counts as not subsidized.
  if (!chainId || !address) return false;
  const source = { address, chainId: safeFormatChainIdToHex(chainId) };
  const kusd = { address: KUSD_TOKEN_ADDRESS, chainId: CHAIN_IDS.MONAD };
  // kUSD on Monad is the destination of the route. Paying with that very token counts as
  // subsidized without consulting the configured routes. The source chain id was converted to hex
  // above, so a CAIP id matches too.
  const isThereAlready = isSameHex(source.chainId, kusd.chainId) && isSameHex(address, kusd.address);
  return isThereAlready || isSubsidizedRoute(routes, source, kusd);
}
