import { KestlyticsRequestedThrough } from '~/core/Analytics';

export function getApiAnalyticsProperties(isMultichainApiRequest: boolean) {
  return isMultichainApiRequest
    ? { api_source: KestlyticsRequestedThrough.MultichainApi, method: 'wallet_createSession' }
    : { api_source: KestlyticsRequestedThrough.EthereumProvider, method: 'eth_requestAccounts' };
}
