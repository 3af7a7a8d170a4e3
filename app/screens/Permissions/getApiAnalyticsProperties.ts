/** The interface through which a site has asked. */
export const KestlyticsRequestedThrough = {
  EthereumProvider: 'ethereum_provider',
  MultichainApi: 'multichain_api',
} as const;

export function getApiAnalyticsProperties(isMultichainApiRequest: boolean) {
  return isMultichainApiRequest
    ? { api_source: KestlyticsRequestedThrough.MultichainApi, method: 'wallet_createSession' }
    : { api_source: KestlyticsRequestedThrough.EthereumProvider, method: 'eth_requestAccounts' };
}
