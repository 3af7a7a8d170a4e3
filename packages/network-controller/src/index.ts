export * from './builtInNetworks';
export {
  type BlockTrackerOptions,
  classifyRetryReason,
  EthQuery,
  NODARA_BLOCKED_KEY,
  NODARA_BLOCKED_MESSAGE,
  query,
  type RetryReason,
  RpcEndpointError,
  type RpcServiceOptions,
} from './client';
export * from './defaultState';
export { repairNetworkConfigurations } from './initialState';
export * from './NetworkController';
export { getNodaraUrl, isNodeProviderUrl, type NodeUrlForm, PROJECT_ID_PLACEHOLDER } from './nodeProvider';
export * from './types';
export { MAX_SAFE_CHAIN_ID } from './validateNetworkFields';
