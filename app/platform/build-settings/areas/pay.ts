import { type AreaSettings, world } from '../environment';
import { mainChainIds, testChainIds } from '../localChains';

/** Services that pay on one chain with money from another. */
export const paySettings = {
  payRelayUrl: [process.env.EXPO_PUBLIC_PAY_RELAY_URL, `${world}/relay`],
  payAcrossUrl: [process.env.EXPO_PUBLIC_PAY_ACROSS_URL, `${world}/across`],
  payIntentsUrl: [process.env.EXPO_PUBLIC_PAY_INTENTS_URL, `${world}/intents`],
  /** Where signatures may be posted that the intents server asks for: origins, parted by commas. */
  paySignatureOrigins: [process.env.EXPO_PUBLIC_PAY_SIGNATURE_ORIGINS, world],
  /**
   * The contracts that each of these services may have called or allowed to take tokens, as JSON: for "relay", "across" and
   * "server" a list of deployments with the ids of their chains. A service without a list gets plain transfers only.
   * Locally it is the desk at which all of them take deposits.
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
