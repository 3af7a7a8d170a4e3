export { BackgroundBridge, type BackgroundBridgeOptions, type ProviderState } from './BackgroundBridge';
export { createDupeReqFilterStream } from './createDupeReqFilterStream';
export { MoxelBridge, type MoxelBridgeOptions } from './MoxelBridge';
export { createNodeMiddleware } from './middleware/createNodeMiddleware';
export {
  containsUserRejectedError,
  createLoggerMiddleware,
  createOriginMiddleware,
  createTracingMiddleware,
  createUnsupportedMethodMiddleware,
} from './middleware/general';
export { polyfillGasPrice } from './middleware/polyfillGasPrice';
export {
  createMultichainApiMethodMiddleware,
  type MultichainApiHooks,
  MultichainApiNotifications,
} from './multichain/createMultichainApiMethodMiddleware';
export {
  type BridgePort,
  Port,
  type PortWindow,
  WalletConnectPort,
  type WalletConnectRequestActions,
} from './ports';
