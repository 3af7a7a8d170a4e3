import { ChainId, POPULAR_NETWORK_NAMES, PROJECT_ID_PLACEHOLDER } from '@nembra/network-controller';
import { buildSettings, environmentKind } from '~/platform/build-settings';
import { hostnameOf } from './blockExplorers';
import { KNOWN_CUSTOM_ENDPOINTS } from './knownCustomEndpoints';

/** The failover provider's endpoint for each network of the main node provider. */
export const QUICKNODE_ENDPOINT_URLS_BY_NODARA_NETWORK_NAME: Readonly<Record<string, () => string>> =
  Object.fromEntries(
    POPULAR_NETWORK_NAMES.map((name) => [
      name,
      () => buildSettings.failoverNodeUrlForm.replace('{chainId}', BigInt(ChainId[name]).toString()),
    ]),
  );

/** Tells whether a URL is the main node provider's, with the given project's key or its placeholder. */
export function getIsNembraNodaraEndpointUrl(url: string, projectId: string): boolean {
  return createNodaraPattern('[^.]+', projectId).test(url);
}

/** A stricter check for the connection banner: the network's name in the URL must not contain a slash. */
export function getIsNodaraEndpoint(url: string, projectId: string): boolean {
  return createNodaraPattern('[^./]+', projectId).test(url);
}

export function getIsQuicknodeEndpointUrl(url: string): boolean {
  return Object.values(QUICKNODE_ENDPOINT_URLS_BY_NODARA_NETWORK_NAME).some((getUrl) => getUrl() === url);
}

export function isPublicEndpointUrl(url: string, projectId: string): boolean {
  return (
    getIsNembraNodaraEndpointUrl(url, projectId) ||
    getIsQuicknodeEndpointUrl(url) ||
    KNOWN_CUSTOM_ENDPOINTS.some((known) => known.url === url) ||
    isPublicRpcDomain(url)
  );
}

const PUBLIC_RPC_DOMAINS = [
  'ankr.com',
  'arbitrum.io',
  'avax.network',
  'base.org',
  'binance.org',
  'blastapi.io',
  'bnbchain.org',
  'cloudflare-eth.com',
  'drpc.org',
  'llamarpc.com',
  'megaeth.com',
  'monad.xyz',
  'optimism.io',
  'polygon-rpc.com',
  'publicnode.com',
  'sei-apis.com',
];

/** Tells whether a URL leads to a public RPC service or one of its subdomains. */
export function isPublicRpcDomain(url: string): boolean {
  const hostname = hostnameOf(url);
  return PUBLIC_RPC_DOMAINS.some((domain) => hostname === domain || hostname?.endsWith(`.${domain}`));
}

/** The share of endpoint failures that is reported. */
export function getRpcServiceEventsSampleRate(): number {
  return environmentKind === 'production' ? 0.01 : 1;
}

function createNodaraPattern(network: string, projectId: string): RegExp {
  const key = `(?:${escapePattern(PROJECT_ID_PLACEHOLDER)}|${escapePattern(projectId)})`;
  const [beforeNetwork = '', afterNetwork = ''] = buildSettings.nodeUrlForm.split('{network}').map(escapePattern);
  const pattern = `${beforeNetwork}${network}${afterNetwork}`.replace(escapePattern('{key}'), () => key);
  return new RegExp(`^${pattern}$`, 'u');
}

function escapePattern(text: string): string {
  return text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&');
}
