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

/** Other nodes of two networks, under the names that the migrations know. Without them nothing is stored. */
export const FAILOVER_URLS = {
  QUICKNODE_SEI_URL: process.env.EXPO_PUBLIC_FAILOVER_SEI_URL || undefined,
  QUICKNODE_MONAD_URL: process.env.EXPO_PUBLIC_FAILOVER_MONAD_URL || undefined,
};

/** The node provider's gateway, which was the default before the present one. */
export const FORMER_DEFAULT_IPFS_GATEWAY = process.env.EXPO_PUBLIC_FORMER_IPFS_GATEWAY_URL || undefined;
