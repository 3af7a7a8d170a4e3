/** Pure functions that read balances, tokens and prices out of the assets controller's state. */

/** Conversions between whole and smallest units. */
export { parseBalanceWithDecimals, stringifyBalanceWithDecimals } from './amounts';
/** How the value of a group, or of all wallets, changed over a period. */
export {
  type BalanceChangeInputs,
  calculateBalanceChangeForAccountGroup,
  calculateBalanceChangeForAllWallets,
} from './balanceChange';
/** Balances of EVM accounts, by hex chain id and address. */
export {
  type HoldingFields,
  toAccountsByChainId,
  toAllIgnoredTokens,
  toAllTokens,
  toTokenBalances,
} from './evmHoldings';
/** The prices of EVM assets, by symbol and by address. */
export { type RateFields, toCurrencyRates, toMarketData } from './evmRates';
export { getFiatBalanceForEvmToken } from './getFiatBalanceForEvmToken';
/** The assets of an account group, for lists. */
export {
  type AssetListState,
  getAssetsByAccountGroup,
  mergeAssets,
  type StakedPosition,
  selectAssetsBySelectedAccountGroup,
  selectStakedPositions,
} from './groupAssets';
export { isChainEnabled, locateEvmAsset } from './locateAsset';
/** Holdings and prices on the chains besides the EVM ones. */
export {
  toMultichainAccountsAssets,
  toMultichainAssetsMetadata,
  toMultichainBalances,
  toMultichainConversionRates,
  toMultichainIgnoredAssets,
} from './multichainViews';
export { shouldIncludeNativeToken } from './shouldIncludeNativeToken';
/** The total values of accounts, groups and wallets. */
export {
  type BalanceFields,
  calculateBalanceForAllWallets,
  getAggregatedBalanceForAccount,
  getCountedPrice,
  getUnifiedBalanceForAccountGroup,
} from './totals';
export { getZeroGroupBalance, walletIdOf } from './tree';
/** Resources of a Tron account: energy, bandwidth and staked coins. */
export {
  getTronResources,
  isTronSpecialAsset,
  NO_TRON_RESOURCES,
  type TronResource,
  type TronResources,
} from './tronResources';
export type * from './types';
export { undoVaultRounding } from './undoVaultRounding';
