import { CHAIN_IDS, type Hex, isHex } from '@nembra/primitives';
import { TEST_NETWORK_IDS } from '~/constants/network';

/** Converts a hex chain id to a decimal string. Any other value is returned unchanged. */
export function getDecimalChainId(chainId: string): string;
export function getDecimalChainId(chainId: string | undefined): string | undefined;
export function getDecimalChainId(chainId: string | undefined): string | undefined {
  return isHex(chainId) ? BigInt(chainId).toString() : chainId;
}

/** The hex id of a chain given as "eip155:<number>". */
export function caipChainIdToHex(caipChainId: string): Hex {
  return `0x${BigInt(caipChainId.slice(caipChainId.indexOf(':') + 1)).toString(16)}`;
}

export function isTestNet(chainId: string): boolean {
  return (TEST_NETWORK_IDS as readonly string[]).includes(chainId);
}

export function isMainnetByChainId(chainId: string | undefined): boolean {
  return chainId === CHAIN_IDS.MAINNET;
}

/** Whether a value is a hex number with "0x" and without leading zeros, and is not zero. */
export function isPrefixedFormattedHexString(value: unknown): boolean {
  return typeof value === 'string' && /^0x[1-9a-f][0-9a-f]*$/i.test(value);
}

const MULTI_LAYER_FEE_CHAIN_IDS: readonly string[] = [
  CHAIN_IDS.BASE,
  CHAIN_IDS.BASE_SEPOLIA,
  CHAIN_IDS.MANTLE,
  CHAIN_IDS.MANTLE_SEPOLIA,
  CHAIN_IDS.OPTIMISM,
  CHAIN_IDS.OPTIMISM_SEPOLIA,
  CHAIN_IDS.SCROLL,
  CHAIN_IDS.SCROLL_SEPOLIA,
];

/** Tells whether a chain charges a layer 1 data fee in addition to its own gas. */
export function isMultiLayerFeeNetwork(chainId: string): boolean {
  return MULTI_LAYER_FEE_CHAIN_IDS.includes(chainId);
}

const PRIVATE_HOST =
  /^(localhost|.+\.(local|localhost)|127\.\d+\.\d+\.\d+|10\.\d+\.\d+\.\d+|192\.168\.\d+\.\d+|172\.(1[6-9]|2\d|3[01])\.\d+\.\d+|\[?::1\]?)$/i;

/** Tells whether a host is in a private network, where http is allowed. */
export function isPrivateConnection(hostname: string): boolean {
  return PRIVATE_HOST.test(hostname);
}
