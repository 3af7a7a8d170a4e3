/** Keeps the balances, metadata and prices of the accounts' assets on all chains. */

export { AssetsController, type AssetsControllerOptions } from './AssetsController';
export { AssetsDataSourceError } from './AssetsDataSourceError';
/** The tokens that are listed even for accounts without them, as the build names them. */
export { DefaultTrackedAssets } from './DefaultTrackedAssets';
export { canComeUnasked, isListedToken } from './isListedToken';
export type * from './messenger';
/** Finds the native coin of a chain. */
export { buildNativeAssetsFromApi, buildNativeAssetsFromConstant } from './NativeAssets';
/** Converts balances that the back end pushes into state updates. */
export {
  type BalancePush,
  type BalancePushEntry,
  buildAssetsBalanceUpdateFromPush,
  PUSH_SOURCE_NAME,
  processAccountActivityBalanceUpdates,
} from './pushedBalances';
export { decodeDecimals, decodeLabel, decodeWholeNumber } from './rpc/decode';
/** Reads contracts and balances from a node, many in one call. */
export { callAll, readBalances } from './rpc/multicall';
export { createNodeReader, type NodeReader } from './rpc/NodeReader';
export { AccountActivityDataSource } from './sources/AccountActivityDataSource';
export { isPriceableAsset } from './sources/PriceDataSource';
export { getDefaultAssetsControllerState } from './state';
export type * from './types';
