import { type AreaSettings, world } from '../environment';

/** The nodes that the preinstalled Moxels use. */
export const otherChainsSettings = {
  /** The JSON-RPC API of a node. */
  solanaNodeUrl: [process.env.EXPO_PUBLIC_SOLANA_NODE_URL, `${world}/solana`],
  /** The HTTP API of Esplora. */
  bitcoinNodeUrl: [process.env.EXPO_PUBLIC_BITCOIN_NODE_URL, `${world}/bitcoin`],
  /** The HTTP API of a full node, with the accounts' history. */
  tronNodeUrl: [process.env.EXPO_PUBLIC_TRON_NODE_URL, `${world}/tron`],
  /** The HTTP API of Horizon. */
  stellarNodeUrl: [process.env.EXPO_PUBLIC_STELLAR_NODE_URL, `${world}/stellar`],
} satisfies AreaSettings;
