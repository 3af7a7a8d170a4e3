import { type AreaSettings, world } from '../environment';

/** The nodes that the wallet's own Moxels speak to. */
export const otherChainsSettings = {
  /** JSON-RPC. */
  solanaNodeUrl: [process.env.EXPO_PUBLIC_SOLANA_NODE_URL, `${world}/solana`],
  /** The HTTP calls of Esplora. */
  bitcoinNodeUrl: [process.env.EXPO_PUBLIC_BITCOIN_NODE_URL, `${world}/bitcoin`],
  /** The HTTP calls of a full node, with the history of accounts. */
  tronNodeUrl: [process.env.EXPO_PUBLIC_TRON_NODE_URL, `${world}/tron`],
  /** The calls of Horizon. */
  stellarNodeUrl: [process.env.EXPO_PUBLIC_STELLAR_NODE_URL, `${world}/stellar`],
} satisfies AreaSettings;
