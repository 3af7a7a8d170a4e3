/** Controllers that show the state of the assets controller in the forms that older callers expect. */

// None keeps data of its own: each publishes the state of `AssetsController` in the form that its callers know, and
// passes their changes on to it.

/** Native and staked balances by chain and address. */
export { AccountTrackerController } from './AccountTrackerController';
/** The price of each native coin, and the user's currency. */
export { CurrencyRateController, defaultCurrencyRateState } from './CurrencyRateController';
/** The assets of accounts on non-EVM chains, hidden ones included. */
export { MultichainAssetsController, type MultichainAssetsControllerState } from './MultichainAssetsController';
/** The prices of non-EVM assets. */
export {
  getDefaultMultichainAssetsRatesControllerState,
  MultichainAssetsRatesController,
  type MultichainAssetsRatesControllerState,
} from './MultichainAssetsRatesController';
/** The balances of non-EVM assets, in whole units. */
export { MultichainBalancesController, type MultichainBalancesControllerState } from './MultichainBalancesController';
/** Token balances in smallest units. */
export { TokenBalancesController } from './TokenBalancesController';
/** Looks for tokens that the accounts have received. */
export { TokenDetectionController, type TokenDetectionControllerOptions } from './TokenDetectionController';
/** Market data in units of each chain's coin. */
export { TokenRatesController } from './TokenRatesController';
/** Names and prices of any tokens, also of those that the user doesn't hold. */
export {
  type TokenDisplayData,
  TokenSearchDiscoveryDataController,
  type TokenSearchDiscoveryDataControllerState,
} from './TokenSearchDiscoveryDataController';
/** The token lists of the accounts; adds and hides tokens. */
export { TokensController, type TokenToAdd } from './TokensController';
export type { ShellMessenger } from './types';
