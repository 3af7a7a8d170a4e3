/*
 * Estimates how the value of account groups changed over a period by working back from today's
 * value. Both entry points hand group ids to `calculateChange`, which resolves them to accounts
 * and treats each by its EVM or non-EVM type. A balance reader yields values in the user's
 * currency with their price records, `lookBack` derives the former value from the percent change,
 * and `sum` adds up the pairs. Holdings are taken as constant, so the result reflects price moves,
 * not transfers.
 */
import type { MarketDataDetails } from '@nembra/asset-records';
import {
  entriesOf,
  getChainIdOfAsset,
  getNativeTokenAddress,
  type Hex,
  isEvmAccountType,
  isSameHex,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { toWholeUnits } from './amounts';
import { isChainEnabled } from './locateAsset';
import { PERIODS } from './periods';
import { getAccountsOfGroup } from './tree';
import { getCoinOfStake } from './tronResources';
import type {
  AccountsById,
  AccountsView,
  AccountTreeView,
  AllTokens,
  AssetIdsByAccount,
  BalanceChangePeriod,
  BalanceChangeRecord,
  CurrencyRates,
  EnabledNetworkMap,
  MarketDataByChain,
  MultichainBalances,
  MultichainConversionRate,
  MultichainConversionRates,
  NativeCurrencies,
  TokenBalances,
} from './types';

export type BalanceChangeInputs = AccountTreeView &
  AccountsView & {
    tokenBalances: TokenBalances;
    marketData: MarketDataByChain;
    conversionRates: MultichainConversionRates;
    balances: MultichainBalances;
    allIgnoredAssets: AssetIdsByAccount;
    /**
     * Also decides which tokens count: a token balance without an entry here is skipped, so tokens
     * that `toAllTokens` drops as hidden stay out of the totals.
     */
    allTokens: AllTokens;
    currencyRates: CurrencyRates;
    currentCurrency: string;
    enabledNetworkMap: EnabledNetworkMap;
    /** If given, a native coin without a market price is valued by its symbol's rate. */
    networkConfigurationsByChainId?: NativeCurrencies;
  };

type Account = AccountsById[string];
type Totals = { current: number; previous: number };

/**
 * Computes the change over a period from the present balances and the assets' percent changes, because no history is
 * stored.
 */
export function calculateBalanceChangeForAllWallets(
  inputs: BalanceChangeInputs,
  period: BalanceChangePeriod,
): BalanceChangeRecord {
  const groupIds = Object.values(inputs.accountTree.wallets).flatMap(({ groups }) => Object.keys(groups));
  return calculateChange(inputs, groupIds, period);
}

export function calculateBalanceChangeForAccountGroup(
  inputs: BalanceChangeInputs,
  groupId: string,
  period: BalanceChangePeriod,
): BalanceChangeRecord {
  return calculateChange(inputs, [groupId], period);
}

function calculateChange(
  inputs: BalanceChangeInputs,
  groupIds: string[],
  period: BalanceChangePeriod,
): BalanceChangeRecord {
  const { current, previous } = sum(
    groupIds
      .flatMap((groupId) => getAccountsOfGroup(inputs, inputs, groupId))
      .map((account) =>
        isEvmAccountType(account.type)
          ? sumEvmAccountChangeForPeriod(account, inputs, period)
          : sumNonEvmAccountChangeForPeriod(account, inputs, period),
      ),
  );
  // Both changes come from the unrounded totals. With 110 now and 100 before, the amount is 10 and
  // the percentage 10.
  return {
    period,
    currentTotalInUserCurrency: round(current),
    previousTotalInUserCurrency: round(previous),
    amountChangeInUserCurrency: round(current - previous),
    percentChange: previous === 0 ? 0 : round(((current - previous) / previous) * 100),
    userCurrency: inputs.currentCurrency,
  };
}

function sumEvmAccountChangeForPeriod(account: Account, inputs: BalanceChangeInputs, period: BalanceChangePeriod) {
  // A holding without a market record counts as unchanged (0 %), while a record that lacks this
  // period's figure makes `lookBack` drop the holding from both totals.
  return sum(
    getEvmTokenBalances(account, inputs).map(({ value, record }) =>
      lookBack(value, record ? record[PERIODS[period].field] : 0),
    ),
  );
}

function sumNonEvmAccountChangeForPeriod(account: Account, inputs: BalanceChangeInputs, period: BalanceChangePeriod) {
  return sum(
    getNonEvmAssetBalances(account, inputs).map(({ value, record }) =>
      lookBack(value, record.marketData?.pricePercentChange?.[PERIODS[period].duration]),
    ),
  );
}

function getEvmTokenBalances(
  account: Account,
  inputs: BalanceChangeInputs,
): { value: number; record?: MarketDataDetails }[] {
  return entriesOf(inputs.tokenBalances[account.address]).flatMap(([chainId, balances]) => {
    if (!isChainEnabled(inputs.enabledNetworkMap, chainId)) return [];
    const tokens = new Map(inputs.allTokens[chainId]?.[account.address]?.map((token) => [token.address, token]));

    return entriesOf(balances).flatMap(([address, balance]) => {
      const isCoin = isNativeOrStaked(chainId, address);
      const token = tokens.get(address);
      if (!isCoin && !token) return [];

      const record = inputs.marketData[chainId]?.[isCoin ? getNativeTokenAddress(chainId) : address];
      const coinSymbol = isCoin ? inputs.networkConfigurationsByChainId?.[chainId]?.nativeCurrency : undefined;
      // Without a price in the record, only a coin can go on, by its configured symbol. A token
      // then has no symbol, hence no rate, and is skipped.
      const symbol = record?.price ? record.currency : coinSymbol;
      const rate = symbol && inputs.currencyRates[symbol]?.conversionRate;
      if (!rate) return [];

      const decimals = !isCoin && token && Number.isFinite(token.decimals) ? token.decimals : 18;
      // Record prices are in units of `record.currency`: 3 tokens at 0.0025 coins each, with the
      // coin at 2000, are worth 3 * 0.0025 * 2000 = 15. Only coins reach the fallback price of 1.
      const value = toWholeUnits(balance, decimals) * (record?.price || 1) * rate;
      return Number.isNaN(value) ? [] : [{ value, record }];
    });
  });
}

function isNativeOrStaked(chainId: Hex, address: Hex): boolean {
  return address === ZERO_ADDRESS || isSameHex(STAKING_CONTRACT_ADDRESS_BY_CHAINID[chainId], address);
}

function getNonEvmAssetBalances(
  account: Account,
  inputs: BalanceChangeInputs,
): { value: number; record: MultichainConversionRate }[] {
  return entriesOf(inputs.balances[account.id]).flatMap(([id, { amount }]) => {
    // A staked balance is handled as its coin: rate, hidden flag and chain come from the coin's
    // id, so hiding the coin drops its stakes too.
    const assetId = getCoinOfStake(id) ?? id;
    const record = inputs.conversionRates[assetId];
    const isHidden = inputs.allIgnoredAssets[account.id]?.includes(assetId);
    if (!record || isHidden || !isChainEnabled(inputs.enabledNetworkMap, getChainIdOfAsset(assetId))) return [];
    const value = Number.parseFloat(amount) * Number.parseFloat(record.rate);
    // A single NaN would spoil the whole sum, so an unreadable amount or rate drops the asset.
    return Number.isNaN(value) ? [] : [{ value, record }];
  });
}

// The former value can't be computed after a fall of 100 %.
function lookBack(value: number, percent: number | undefined): Totals {
  // A rise of 10 % gives the factor 1.1, so 110 now was 100 before. Without a percentage the
  // factor is 0 and the holding leaves both totals, since counting only its present value would
  // look like a gain.
  const factor = typeof percent === 'number' ? round(1 + percent / 100) : 0;
  return factor ? { current: value, previous: value / factor } : { current: 0, previous: 0 };
}

function sum(totals: Totals[]): Totals {
  return {
    current: totals.reduce((total, { current }) => total + current, 0),
    previous: totals.reduce((total, { previous }) => total + previous, 0),
  };
}

/**
 * Eight decimals remove floating-point noise. In `lookBack` this also turns a factor extremely
 * close to 0 into exactly 0.
 */
function round(value: number): number {
  return Number(value.toFixed(8));
}
