/*
 * Reads the VORN programme's public configuration and works out which RPC URLs can stand in for
 * the one in use. The configuration comes from the back end, while the URLs come from the build
 * settings and the API base URL.
 */
import { parsePublicConfig, type VornPublicConfig } from '@nembra/vorn-protocol';
import { buildSettings } from '~/platform/build-settings';
import { fetchVornData, type VornRequestOptions } from './api';
import { storeVornContracts } from './contracts';
import { getVornApiBaseUrl } from './distribution';

export async function getVornPublicConfig(options: VornRequestOptions = {}): Promise<VornPublicConfig> {
  const config = parsePublicConfig(await fetchVornData('/api/v1/public/config', {}, options));
  storeVornContracts(config);
  return config;
}

const RELAY_PATH = '/rpc/optimism';
/**
 * Blank entries are dropped, since flatMap flattens the empty array away: 'a, ,b' gives ['a',
 * 'b'].
 */
const toList = (setting: string) => setting.split(',').flatMap((url) => url.trim() || []);

/** The failover RPC URLs of the VORN chain, without the one in use. The preferred one comes first. */
export function getVornFailoverRpcUrls({ chainId, rpcUrl }: { chainId: number; rpcUrl?: string }): string[] {
  const { vornDirectUrl, optimismNodeUrls, optimismSepoliaNodeUrls } = buildSettings;
  const urlsByChain: Record<number, string[]> = {
    10: [vornDirectUrl + RELAY_PATH, getVornApiBaseUrl() + RELAY_PATH, ...toList(optimismNodeUrls)],
    11155420: toList(optimismSepoliaNodeUrls),
  };
  // The Set removes repeated URLs and keeps the first, so the order of preference survives. A
  // chain without an entry gives an empty list, since a Set of undefined is empty.
  return [...new Set(urlsByChain[chainId])].filter((url) => url !== rpcUrl);
}
