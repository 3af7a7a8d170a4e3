import { type AreaSettings, world } from '../environment';

export const networksSettings = {
  /** A URL template; `nodeUrl` fills in `{network}` and `{key}`. */
  nodeUrlForm: [process.env.EXPO_PUBLIC_NODE_URL_FORM, `${world}/chains/{network}/v3/{key}`],
  nodeKey: [process.env.EXPO_PUBLIC_NODE_KEY, 'local'],
  /** The failover nodes for the same networks: a URL template with `{chainId}`, a decimal number. */
  failoverNodeUrlForm: [process.env.EXPO_PUBLIC_FAILOVER_NODE_URL_FORM, `${world}/chains/{chainId}`],
  megaethTestnetUrl: [process.env.EXPO_PUBLIC_MEGAETH_TESTNET_URL, `${world}/chains/6342`],
  monadTestnetUrl: [process.env.EXPO_PUBLIC_MONAD_TESTNET_URL, `${world}/chains/10143`],
  /** The host of Tivra's explorer. Those of its test networks are at subdomains. */
  tivraExplorerHost: [process.env.EXPO_PUBLIC_TIVRA_EXPLORER_HOST, 'tivrascan.example'],
  chainListUrl: [process.env.EXPO_PUBLIC_CHAIN_LIST_URL, `${world}/chain-list`],
} satisfies AreaSettings;

/** Failover nodes of some networks, under the names that migrations use. Without them, no failover URL is stored. */
export const FAILOVER_URLS = {
  QUICKNODE_SEI_URL: process.env.EXPO_PUBLIC_FAILOVER_SEI_URL || undefined,
  QUICKNODE_MONAD_URL: process.env.EXPO_PUBLIC_FAILOVER_MONAD_URL || undefined,
};

/** The previous default IPFS gateway. */
export const FORMER_DEFAULT_IPFS_GATEWAY = process.env.EXPO_PUBLIC_FORMER_IPFS_GATEWAY_URL || undefined;
