export { ApprovalTypes, MOXEL_MANAGE_ACCOUNTS_CONFIRMATION_TYPES } from '@nembra/primitives';
export { findExistingNetwork } from './chains/findExistingNetwork';
export { switchToNetwork } from './chains/switchToNetwork';
export {
  validateAddEthereumChainParams,
  validateBlockExplorerUrls,
  validateChainId,
  validateNativeCurrency,
} from './chains/validateAddEthereumChainParams';
export { validateRpcEndpoint } from './chains/validateRpcEndpoint';
export { checkActiveAccountAndChainId, checkPermittedChain } from './checkActiveAccountAndChainId';
export { clearApprovals } from './clearApprovals';
export { createEip5792Middleware, getSessionCapabilities } from './createEip5792Middleware';
export { createSanitizationMiddleware } from './createSanitizationMiddleware';
export {
  getRpcMethodMiddleware,
  isInternalOrigin,
  type RpcMethodMiddlewareOptions,
  requestUserApproval,
} from './getRpcMethodMiddleware';
export { getRpcMethodMiddlewareHooks } from './getRpcMethodMiddlewareHooks';
export { getInvokedMethod, MESSAGE_TYPE, UNSUPPORTED_RPC_METHODS } from './messageTypes';
export { TYPED_DATA_METHODS } from './signatures';
export type { ConnectionAnalytics, ConnectionPageMeta } from './types';
export { waitForUnlock } from './waitForUnlock';
