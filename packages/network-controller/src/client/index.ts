export * from './classifyRetryReason';
export * from './createNetworkClient';
export type { RpcServiceOptions } from './createRpcServiceChain';
export * from './EthQuery';
export * from './getAvailableEndpoints';
export * from './PollingBlockTracker';
export { NODARA_BLOCKED_KEY, NODARA_BLOCKED_MESSAGE, RpcEndpointError } from './sendRpcRequest';
