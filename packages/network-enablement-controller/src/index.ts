/** Keeps the networks whose tokens and activity the user wants to see. */

export {
  buildNativeAssetIdentifier,
  deriveKeys,
  getDefaultNetworkEnablementControllerState,
  NetworkEnablementController,
  POPULAR_NETWORKS,
} from './NetworkEnablementController';
export { Slip44Service } from './Slip44Service';
export type * from './types';
