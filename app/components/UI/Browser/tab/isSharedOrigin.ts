import { BuildConstants } from '~/constants/BuildConstants';
import { IPFS_GATEWAYS } from '~/constants/network';
import { getHost } from '~/util/browser';

const GATEWAYS = [
  ...IPFS_GATEWAYS.map(({ value }) => value),
  BuildConstants.IPNS_DEFAULT_GATEWAY_URL,
  BuildConstants.SWARM_DEFAULT_GATEWAY_URL,
];

/**
 * Whether the origin serves pages of different owners. A permission given to one page would apply to all, and each
 * could imitate the others. Gateways that use a separate origin for each page redirect to it.
 */
export function isSharedOrigin(origin: string): boolean {
  // A host name with a dot at its end leads to the same site.
  return GATEWAYS.some((gateway) => getHost(gateway) === getHost(origin)?.replace(/\.$/, ''));
}
