import { type AreaSettings, world } from '../environment';
import { mainChainIds } from '../localChains';

export const swapsSettings = {
  /** Gives quotes for swaps and bridges, and follows them. */
  bridgeUrl: [process.env.EXPO_PUBLIC_BRIDGE_URL, `${world}/bridge`],
  /** Lists the tokens of each chain that can be swapped. */
  swapsUrl: [process.env.EXPO_PUBLIC_SWAPS_URL, `${world}/swaps`],
  /**
   * The contracts that a quote may lead to, as JSON: a list of deployments with the ids of their chains. The first one
   * swaps; a quote that leads to any other contract is not signed. Locally they are the router, the bridge and the
   * settlement of orders.
   */
  swapsDeployments: [
    process.env.EXPO_PUBLIC_SWAPS_DEPLOYMENTS,
    `[{"chainIds":[${mainChainIds}],"contracts":["0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0001","0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0002","0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0003"]}]`,
  ],
} satisfies AreaSettings;
