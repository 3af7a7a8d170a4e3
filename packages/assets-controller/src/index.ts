/** Keeps what the accounts own on all chains, and what it is worth. */

export { AssetsController, type AssetsControllerOptions } from './AssetsController';
export { AssetsDataSourceError } from './AssetsDataSourceError';
/** The tokens that the build vouches for. */
export { DefaultTrackedAssets } from './DefaultTrackedAssets';
export { canComeUnasked, isListedToken } from './isListedToken';
export type * from './messenger';
/** Which asset is a chain's native coin. */
export { buildNativeAssetsFromApi, buildNativeAssetsFromConstant } from './NativeAssets';
/** Turns balances that the back end pushes into updates. */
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
