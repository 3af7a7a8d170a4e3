export {
  buildNativeAssetIdentifier,
  deriveKeys,
  getDefaultNetworkEnablementControllerState,
  NetworkEnablementController,
  POPULAR_NETWORKS,
} from './NetworkEnablementController';
export { Slip44Service } from './Slip44Service';
export type * from './types';
