/** Pure functions that read balances, tokens and prices out of the assets controller's state. */

/** Between whole and smallest units. */
export { parseBalanceWithDecimals, stringifyBalanceWithDecimals } from './amounts';
/** How the value of a group, or of all wallets, changed over a period. */
export {
  type BalanceChangeInputs,
  calculateBalanceChangeForAccountGroup,
  calculateBalanceChangeForAllWallets,
} from './balanceChange';
/** What EVM accounts hold, by hex chain id and address. */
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
/** What an account group owns, as lists show it. */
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
/** What accounts, groups and wallets are worth. */
export {
  type BalanceFields,
  calculateBalanceForAllWallets,
  getAggregatedBalanceForAccount,
  getUnifiedBalanceForAccountGroup,
} from './totals';
export { getZeroGroupBalance, walletIdOf } from './tree';
/** What a Tron account has besides tokens: energy, bandwidth and staked coins. */
export {
  getTronResources,
  isTronSpecialAsset,
  NO_TRON_RESOURCES,
  type TronResource,
  type TronResources,
} from './tronResources';
export type * from './types';
