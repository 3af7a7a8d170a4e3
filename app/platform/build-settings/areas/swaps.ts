import { type AreaSettings, world } from '../environment';
import { mainChainIds } from '../localChains';

export const swapsSettings = {
  /** The API for quotes and the status of swaps and bridges. */
  bridgeUrl: [process.env.EXPO_PUBLIC_BRIDGE_URL, `${world}/bridge`],
  /**
   * The contracts that a quote may call, as a JSON list of deployments with their chain ids. The first one is the swap
   * contract. Quotes that call any other contract are rejected. Locally these are the router, the bridge and the
   * settlement contract.
   */
  swapsDeployments: [
    process.env.EXPO_PUBLIC_SWAPS_DEPLOYMENTS,
    `[{"chainIds":[${mainChainIds}],"contracts":["0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0001","0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0002","0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0003","0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0004"]}]`,
  ],
} satisfies AreaSettings;
