// The per-purpose asset controllers. None keeps a fact of its own: each publishes the state of `AssetsController` in the
// shape that its callers know, and hands their wishes on to it.

/** Native and staked balances by chain and address. */
export * from './AccountTrackerController';
/** The price of each native coin, and the user's currency. */
export * from './CurrencyRateController';
/** What the accounts of other chains than the EVM ones hold or have hidden; hides assets. */
export * from './MultichainAssetsController';
/** The prices of those assets. */
export * from './MultichainAssetsRatesController';
/** Their balances in whole units. */
export * from './MultichainBalancesController';
/** Token balances in smallest units. */
export * from './TokenBalancesController';
/** Looks for tokens that the accounts have received. */
export * from './TokenDetectionController';
/** Market data in units of each chain's coin. */
export * from './TokenRatesController';
/** Names and prices of tokens that the wallet need not hold. */
export * from './TokenSearchDiscoveryDataController';
/** The token lists of the accounts; adds and hides tokens. */
export * from './TokensController';
export type { ShellActions, ShellEvents, ShellMessenger } from './types';
