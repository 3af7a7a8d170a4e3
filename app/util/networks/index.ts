export {
  type BlockExplorerLink,
  findBlockExplorerUrlForChain,
  formatBlockExplorerAddressUrl,
  formatBlockExplorerTokenUrl,
  formatBlockExplorerTransactionUrl,
  formatBlockExplorerUrl,
  getAddressUrl,
  getBlockExplorerAddressUrl,
  getBlockExplorerName,
  getBlockExplorerTxUrl,
  getEtherscanAddressUrl,
  getEtherscanBaseUrl,
  getEtherscanTransactionUrl,
  getTransactionUrl,
  hostnameOf,
} from './blockExplorers';
export {
  caipChainIdToHex,
  getDecimalChainId,
  isMainnetByChainId,
  isMultiLayerFeeNetwork,
  isPrefixedFormattedHexString,
  isPrivateConnection,
  isTestNet,
} from './chainIds';
export { DomainProxyMap } from './DomainProxyMap';
export {
  getIsNembraNodaraEndpointUrl,
  getIsNodaraEndpoint,
  getIsQuicknodeEndpointUrl,
  getRpcServiceEventsSampleRate,
  isPublicEndpointUrl,
  isPublicRpcDomain,
  QUICKNODE_ENDPOINT_URLS_BY_NODARA_NETWORK_NAME,
} from './endpointUrls';
export { fetchEstimatedMultiLayerL1Fee } from './fetchEstimatedMultiLayerL1Fee';
export { findNetworkClientId } from './findNetworkClientId';
export { getProviderByChainId } from './getProviderByChainId';
export {
  convertNetworkId,
  deprecatedGetNetworkId,
  getGlobalChainId,
  getGlobalEthQuery,
  getGlobalNetworkClientId,
  toggleUseSafeChainsListValidation,
} from './globalNetwork';
export { KNOWN_CUSTOM_ENDPOINTS } from './knownCustomEndpoints';
export {
  type BuiltInNetwork,
  getAllNetworks,
  getDefaultNetworkByChainId,
  getNetworkByType,
  NetworkList,
} from './NetworkList';
export {
  getNetworkImageSource,
  getNonEvmNetworkImageSourceByChainId,
  getTestNetImageByChainId,
} from './networkImageSource';
export {
  CURRENCY_SYMBOL_BY_CHAIN_ID,
  CustomNetworkImgMapping,
  NETWORK_TO_NAME_MAP,
  NETWORK_TO_SHORT_NETWORK_NAME_MAP,
  POPULAR_NETWORK_CHAIN_IDS,
  POPULAR_NETWORK_CHAIN_IDS_CAIP,
  PopularList,
  type PopularNetwork,
  UnpopularNetworkList,
} from './popularNetworks';
export {
  createProviderConfig,
  getNetworkConfigurationsByCaipChainId,
  getNetworkNameFromProviderConfig,
  type ProviderConfig,
} from './providerConfig';
export {
  compareSanitizedUrl,
  formatRpcUrlForDisplay,
  hideKeyFromUrl,
  hideProtocolFromUrl,
  MAX_RPC_DISPLAY_LENGTH,
  sanitizeUrl,
  stripKeyFromNodaraUrl,
  stripProtocol,
} from './rpcUrlDisplay';
