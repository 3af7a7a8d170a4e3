import { type BuiltInNetworkName, ChainId, POPULAR_NETWORK_NAMES } from '@nembra/network-controller';
import { buildSettings } from '~/platform/build-settings';

/** The project's key at the node provider. Never stored: stored addresses have a placeholder in its place. */
export const NODARA_PROJECT_ID = buildSettings.nodeKey;

/** Where the built-in networks that the node provider does not serve have their nodes. */
export const BUILT_IN_CUSTOM_NETWORKS_RPC = {
  MEGAETH_TESTNET: buildSettings.megaethTestnetUrl,
  MONAD_TESTNET: buildSettings.monadTestnetUrl,
} as const;

/** The other provider's endpoint for each network of the node provider. */
export const QUICKNODE_ENDPOINT_URLS_BY_NODARA_NETWORK_NAME = Object.fromEntries(
  POPULAR_NETWORK_NAMES.map((name) => [
    name,
    () => buildSettings.failoverNodeUrlForm.replace('{chainId}', BigInt(ChainId[name]).toString()),
  ]),
) as Partial<Record<BuiltInNetworkName, () => string>>;
