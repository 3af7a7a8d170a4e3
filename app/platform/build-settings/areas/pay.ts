import { type AreaSettings, world } from '../environment';
import { mainChainIds, testChainIds } from '../localChains';

/** Services that pay on one chain with funds from another. */
export const paySettings = {
  payRelayUrl: [process.env.EXPO_PUBLIC_PAY_RELAY_URL, `${world}/relay`],
  payAcrossUrl: [process.env.EXPO_PUBLIC_PAY_ACROSS_URL, `${world}/across`],
  payIntentsUrl: [process.env.EXPO_PUBLIC_PAY_INTENTS_URL, `${world}/intents`],
  /** Origins, separated by commas, to which signatures for the intents server may be sent. */
  paySignatureOrigins: [process.env.EXPO_PUBLIC_PAY_SIGNATURE_ORIGINS, world],
  /**
   * The contracts that each service may ask the wallet to call or approve, as JSON: for "relay", "across" and "server"
   * a list of deployments with their chain ids. A service without a list can only receive plain transfers. Locally, all
   * of them share one deposit contract.
   */
  payDeployments: [
    process.env.EXPO_PUBLIC_PAY_DEPLOYMENTS,
    listForAll(
      `[{"chainIds":[${mainChainIds},${testChainIds},31337],"contracts":["0x501e501e501e501e501e501e501e501e501e0001"]}]`,
    ),
  ],
} satisfies AreaSettings;

function listForAll(deployments: string): string {
  return `{"relay":${deployments},"across":${deployments},"server":${deployments}}`;
}
