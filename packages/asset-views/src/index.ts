// The one state of the assets controller, seen in other shapes. All of it is pure.

/** Between whole and smallest units. */
export { parseBalanceWithDecimals, stringifyBalanceWithDecimals } from './amounts';
/** How the value of a group, or of all wallets, changed over a period. */
export * from './balanceChange';
/** What EVM accounts hold, by hex chain id and address. */
export * from './evmHoldings';
/** The prices of EVM assets, by symbol and by address. */
export * from './evmRates';
export * from './getFiatBalanceForEvmToken';
/** What an account group owns, as lists show it. */
export * from './groupAssets';
export { isChainEnabled, locateEvmAsset } from './locateAsset';
/** Holdings and prices on the chains besides the EVM ones. */
export * from './multichainViews';
export * from './shouldIncludeNativeToken';
/** What accounts, groups and wallets are worth. */
export * from './totals';
export { getZeroGroupBalance, walletIdOf } from './tree';
/** What a Tron account has besides tokens: energy, bandwidth and staked coins. */
export * from './tronResources';
export type * from './types';
