import { BlockExplorerUrl } from '@nembra/network-controller';
import {
  type CaipChainId,
  CHAIN_IDS,
  getHexEvmChainId,
  type Hex,
  isNonEvmChainId,
  type NetworkConfiguration,
} from '@nembra/primitives';
import {
  BASE_MAINNET_BLOCK_EXPLORER,
  type BlockExplorerFormatUrls,
  BSC_MAINNET_BLOCK_EXPLORER,
  ETHERSCAN_HOST,
  MAINNET_BLOCK_EXPLORER,
  MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP,
  NO_RPC_BLOCK_EXPLORER,
  SEPOLIA_BLOCK_EXPLORER,
  TIVRA_GOERLI_BLOCK_EXPLORER,
  TIVRA_MAINNET_BLOCK_EXPLORER,
  TIVRA_SEPOLIA_BLOCK_EXPLORER,
} from '~/constants/blockExplorers';
import {
  BASE_MAINNET,
  BSC_MAINNET,
  MAINNET,
  RPC,
  SEPOLIA,
  TIVRA_GOERLI,
  TIVRA_MAINNET,
  TIVRA_SEPOLIA,
} from '~/constants/network';
import { PopularList } from './popularNetworks';

export type BlockExplorerLink = { url: string | null; title: string | null };

/** These chains always use this explorer, whatever the user has configured. */
const FIXED_EXPLORERS: Readonly<Record<Hex, string>> = {
  [CHAIN_IDS.MAINNET]: MAINNET_BLOCK_EXPLORER,
  [CHAIN_IDS.TIVRA_MAINNET]: TIVRA_MAINNET_BLOCK_EXPLORER,
  [CHAIN_IDS.TIVRA_SEPOLIA]: TIVRA_SEPOLIA_BLOCK_EXPLORER,
  [CHAIN_IDS.SEPOLIA]: SEPOLIA_BLOCK_EXPLORER,
  [CHAIN_IDS.BASE]: BASE_MAINNET_BLOCK_EXPLORER,
};

/** The URL of a chain's explorer, if it has one. The chain id may be hex or CAIP-2. */
export function findBlockExplorerUrlForChain(
  chainId: string,
  configurations: Readonly<Record<Hex, NetworkConfiguration>>,
): string | undefined {
  if (isNonEvmChainId(chainId)) return MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP[chainId as CaipChainId]?.url;
  const hexChainId = getHexEvmChainId(chainId);
  if (!hexChainId) return undefined;
  const { blockExplorerUrls, defaultBlockExplorerUrlIndex = 0 } = configurations[hexChainId] ?? {};
  const url = FIXED_EXPLORERS[hexChainId] ?? blockExplorerUrls?.[defaultBlockExplorerUrlIndex];
  if (url && url !== NO_RPC_BLOCK_EXPLORER) return url;
  return PopularList.find((network) => network.chainId === hexChainId)?.rpcPrefs.blockExplorerUrl;
}

const EXPLORERS_BY_TYPE: Readonly<Record<string, string>> = {
  ...BlockExplorerUrl,
  [TIVRA_GOERLI]: TIVRA_GOERLI_BLOCK_EXPLORER,
  [TIVRA_SEPOLIA]: TIVRA_SEPOLIA_BLOCK_EXPLORER,
  [TIVRA_MAINNET]: TIVRA_MAINNET_BLOCK_EXPLORER,
  [BASE_MAINNET]: BASE_MAINNET_BLOCK_EXPLORER,
  [BSC_MAINNET]: BSC_MAINNET_BLOCK_EXPLORER,
  [SEPOLIA]: SEPOLIA_BLOCK_EXPLORER,
};

/** The explorer of a built-in network type. */
export function getEtherscanBaseUrl(networkType: string): string {
  if (Object.hasOwn(EXPLORERS_BY_TYPE, networkType)) return EXPLORERS_BY_TYPE[networkType] as string;
  const name = networkType.toLowerCase();
  return `https://${name === MAINNET ? '' : `${name}.`}${ETHERSCAN_HOST}`;
}

export function getEtherscanAddressUrl(networkType: string, address: string): string {
  return `${getEtherscanBaseUrl(networkType)}/address/${address}`;
}

export function getEtherscanTransactionUrl(networkType: string, hash: string): string {
  return `${getEtherscanBaseUrl(networkType)}/tx/${hash}`;
}

export function getBlockExplorerAddressUrl(
  networkType: string,
  address: string,
  rpcBlockExplorer?: string | null,
): BlockExplorerLink {
  return getLink({ networkType, path: `/address/${address}`, rpcBlockExplorer });
}

export function getBlockExplorerTxUrl(
  networkType: string,
  hash: string,
  rpcBlockExplorer?: string | null,
): BlockExplorerLink {
  return getLink({ networkType, path: `/tx/${hash}`, rpcBlockExplorer });
}

function getLink({
  networkType,
  path,
  rpcBlockExplorer,
}: {
  networkType: string;
  path: string;
  rpcBlockExplorer?: string | null;
}): BlockExplorerLink {
  if (networkType !== RPC) {
    const baseUrl = getEtherscanBaseUrl(networkType);
    return { url: `${baseUrl}${path}`, title: baseUrl.replace('https://', '') };
  }
  if (!rpcBlockExplorer) return { url: null, title: null };
  return { url: `${rpcBlockExplorer}${path}`, title: hostnameOf(rpcBlockExplorer) ?? null };
}

export function formatBlockExplorerUrl(template: string, tag: string, value: string): string {
  return template.replaceAll(`{${tag}}`, () => value);
}

export function formatBlockExplorerAddressUrl({ address: template }: BlockExplorerFormatUrls, address: string): string {
  return formatBlockExplorerUrl(template, 'address', address);
}

export function formatBlockExplorerTokenUrl({ token, address }: BlockExplorerFormatUrls, tokenAddress: string): string {
  return formatBlockExplorerUrl(token ?? address, 'address', tokenAddress);
}

export function formatBlockExplorerTransactionUrl({ transaction }: BlockExplorerFormatUrls, txId: string): string {
  return transaction.replace('{txId}', () => txId);
}

/** The explorer's page for an address on a non-EVM chain. */
export function getAddressUrl(address: string, chainId: CaipChainId): string | undefined {
  const formats = MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP[chainId];
  return formats && formatBlockExplorerAddressUrl(formats, address);
}

/** The explorer's page for a transaction on a non-EVM chain. */
export function getTransactionUrl(txId: string, chainId: CaipChainId): string | undefined {
  const formats = MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP[chainId];
  return formats && formatBlockExplorerTransactionUrl(formats, txId);
}

/** The display name of an explorer: "Basescan" for basescan.org. */
export function getBlockExplorerName(url: string): string | undefined {
  const name = hostnameOf(url)?.split('.').at(-2);
  return name && /^[a-z]/i.test(name) ? `${name[0]?.toUpperCase()}${name.slice(1)}` : undefined;
}

export function hostnameOf(url: string): string | undefined {
  try {
    return new URL(url).hostname;
  } catch {
    return undefined;
  }
}
