import { BuildConstants } from '~/constants/BuildConstants';
import { IPFS_GATEWAYS } from '~/constants/network';
import { getHost } from '~/util/browser';

const GATEWAYS = [
  ...IPFS_GATEWAYS.map(({ value }) => value),
  BuildConstants.IPNS_DEFAULT_GATEWAY_URL,
  BuildConstants.SWARM_DEFAULT_GATEWAY_URL,
];

/**
 * Whether anybody's pages are served there. What one of them were allowed, all would be, and each can pass for another.
 * A gateway that gives each page an origin of its own leads on to that.
 */
export function isSharedOrigin(origin: string): boolean {
  // With a dot at its end a name leads to the same site.
  return GATEWAYS.some((gateway) => getHost(gateway) === getHost(origin)?.replace(/\.$/, ''));
}
