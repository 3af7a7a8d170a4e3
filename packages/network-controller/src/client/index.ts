export { classifyRetryReason, type RetryReason } from './classifyRetryReason';
export { createNetworkClient, type ManagedNetworkClient, type NetworkClientOptions } from './createNetworkClient';
export type { RpcServiceOptions } from './createRpcServiceChain';
export { EthQuery, type JsonRpcCallback, query } from './EthQuery';
export { type AvailableEndpoint, getAvailableEndpoints } from './getAvailableEndpoints';
export { type BlockTrackerOptions, PollingBlockTracker } from './PollingBlockTracker';
export { NODARA_BLOCKED_KEY, NODARA_BLOCKED_MESSAGE, RpcEndpointError } from './sendRpcRequest';
