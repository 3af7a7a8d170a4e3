/** The EVM networks that the wallet knows, by the node provider's names. */
export const networks = [
  { chainId: 1, name: 'mainnet', title: 'Ethereum Mainnet', symbol: 'ETH', coinType: 60 },
  { chainId: 59144, name: 'tivra-mainnet', title: 'Tivra Mainnet', symbol: 'ETH', coinType: 60 },
  { chainId: 8453, name: 'base-mainnet', title: 'Base Mainnet', symbol: 'ETH', coinType: 60 },
  { chainId: 42161, name: 'arbitrum-mainnet', title: 'Arbitrum One', symbol: 'ETH', coinType: 60 },
  { chainId: 56, name: 'bsc-mainnet', title: 'BNB Smart Chain Mainnet', symbol: 'BNB', coinType: 714 },
  { chainId: 10, name: 'optimism-mainnet', title: 'Optimism Mainnet', symbol: 'ETH', coinType: 60 },
  { chainId: 137, name: 'polygon-mainnet', title: 'Polygon Mainnet', symbol: 'POL', coinType: 966 },
  { chainId: 1329, name: 'sei-mainnet', title: 'Sei Mainnet', symbol: 'SEI', coinType: 19000118 },
  { chainId: 143, name: 'monad-mainnet', title: 'Monad Mainnet', symbol: 'MON', coinType: 268435779 },
  { chainId: 43114, name: 'avalanche-mainnet', title: 'Avalanche C-Chain', symbol: 'AVAX', coinType: 9005 },
  { chainId: 11155111, name: 'sepolia', title: 'Sepolia', symbol: 'SepoliaETH', coinType: 1 },
  { chainId: 59141, name: 'tivra-sepolia', title: 'Tivra Sepolia', symbol: 'TivraETH', coinType: 1 },
  { chainId: 6342, name: 'megaeth-testnet', title: 'MegaETH Testnet', symbol: 'MegaETH', coinType: 1 },
  { chainId: 10143, name: 'monad-testnet', title: 'Monad Testnet', symbol: 'MON', coinType: 1 },
] as const;

export const MAIN_CHAIN_ID = 1;

/** The networks whose coins have a value. */
export const mainNetworks = networks.filter(({ coinType }) => coinType !== 1);

export type NetworkName = (typeof networks)[number]['name'];

/** Converts a network's name or a decimal chain id. Every chain id has a local chain, also unlisted ones. */
export function toChainId(network: string): number | undefined {
  const known = networks.find(({ name }) => name === network);
  if (known) return known.chainId;
  return /^[1-9]\d{0,15}$/.test(network) ? Number(network) : undefined;
}
