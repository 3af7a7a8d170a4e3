import { type AreaSettings, world } from '../environment';

export const networksSettings = {
  /** A whole URL form; `nodeUrl` fills in `{network}` and `{key}`. */
  nodeUrlForm: [process.env.EXPO_PUBLIC_NODE_URL_FORM, `${world}/chains/{network}/v3/{key}`],
  nodeKey: [process.env.EXPO_PUBLIC_NODE_KEY, 'local'],
  /** Other nodes of the same networks, for when the provider's fail: a URL form with `{chainId}`, a decimal number. */
  failoverNodeUrlForm: [process.env.EXPO_PUBLIC_FAILOVER_NODE_URL_FORM, `${world}/chains/{chainId}`],
  megaethTestnetUrl: [process.env.EXPO_PUBLIC_MEGAETH_TESTNET_URL, `${world}/chains/6342`],
  monadTestnetUrl: [process.env.EXPO_PUBLIC_MONAD_TESTNET_URL, `${world}/chains/10143`],
  /** The test networks' explorers are at its subdomains. */
  tivraExplorerHost: [process.env.EXPO_PUBLIC_TIVRA_EXPLORER_HOST, 'tivrascan.example'],
  chainListUrl: [process.env.EXPO_PUBLIC_CHAIN_LIST_URL, `${world}/chain-list`],
} satisfies AreaSettings;
