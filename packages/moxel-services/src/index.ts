/** Connects Moxels with the wallet: warnings on Confirm, requests for other chains, accounts and sockets. */

export { MoxelAccountService } from './MoxelAccountService';
export { MoxelInsightsController } from './MoxelInsightsController';
export { MoxelPlatformWatcher, type MoxelPlatformWatcherConfig } from './MoxelPlatformWatcher';
export { type KeyringCall, MultichainRoutingService, type WithMoxelKeyring } from './MultichainRoutingService';
export { isMoxelKeyring, type MoxelKeyring } from './moxelKeyring';
export type {
  MoxelAccountServiceEvents,
  MoxelAccountServiceMessenger,
  MoxelInsight,
  MoxelInsightsControllerActions,
  MoxelInsightsControllerEvents,
  MoxelInsightsControllerMessenger,
  MoxelInsightsControllerState,
  MultichainRoutingServiceMessenger,
  WebSocketServiceMessenger,
} from './types';
export { WebSocketService } from './WebSocketService';
