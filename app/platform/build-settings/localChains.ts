import { isTestNetwork, KNOWN_NETWORKS } from '@nembra/primitives';

const builtIn = KNOWN_NETWORKS.filter((network) => network.builtIn);
const listIds = (networks: typeof builtIn) =>
  networks
    .map(({ chainId }) => Number(chainId))
    .sort((one, other) => one - other)
    .join();

/**
 * The decimal ids of the built-in main networks, separated by commas. The local contracts are deployed on all of them.
 */
export const mainChainIds = listIds(builtIn.filter((network) => !isTestNetwork(network)));
export const testChainIds = listIds(builtIn.filter(isTestNetwork));
