/** Keeps the EVM networks and the clients for their nodes. */

export {
  type Arrival,
  type AwaitedMoney,
  type BalanceNote,
  CLAIM_LIMIT_MS,
  findArrival,
  LEAST_REFUND_PERCENT,
  noteBalance,
  readMovements,
  readTransfers,
  sumArrivals,
  type TokenTransfer,
} from './arrivals';
export {
  BlockExplorerUrl,
  BUILT_IN_NETWORKS,
  BuiltInNetworkName,
  ChainId,
  DEFAULT_CUSTOM_NETWORKS,
  DEFAULT_NODARA_NETWORKS,
  isNodaraNetworkType,
  NetworkNickname,
  NetworksTicker,
  NetworkType,
  POPULAR_NETWORK_NAMES,
} from './builtInNetworks';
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
export {
  getCustomNetworkConfiguration,
  getDefaultNetworkControllerState,
  getDefaultNodaraNetworkConfigurationsByChainId,
  getNodaraNetworkConfiguration,
  type NodeAddresses,
} from './defaultState';
export { repairNetworkConfigurations } from './initialState';
export { NetworkController, type NetworkControllerOptions } from './NetworkController';
export {
  getNodaraUrl,
  getStoredNodaraUrl,
  isNodeProviderUrl,
  type NodeUrlForm,
  PROJECT_ID_PLACEHOLDER,
} from './nodeProvider';
export { decodeTokenTransfer, encodeAddress, encodeBalanceOf, encodeTokenTransfer } from './tokenCalls';
export {
  type AddNetworkFields,
  type BlockTracker,
  type NetworkClient,
  type NetworkClientConfiguration,
  type NetworkClientId,
  NetworkClientType,
  type NetworkControllerActions,
  type NetworkControllerEvents,
  type NetworkControllerMessenger,
  type NetworkControllerMethods,
  type NetworkMetadata,
  type NetworkState,
  NetworkStatus,
  type NodeRequest,
  type Provider,
  type RpcFailoverMode,
  type SelectedNetworkClient,
  type UpdateNetworkFields,
} from './types';
