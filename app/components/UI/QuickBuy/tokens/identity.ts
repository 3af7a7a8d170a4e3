import type { BridgeToken } from '@nembra/bridge-controller';
import { isHex, isNativeAddress, ZERO_ADDRESS } from '@nembra/primitives';

type Identified = Pick<BridgeToken, 'address' | 'chainId'>;

const STABLECOIN_SYMBOLS = ['kusd', 'usdc', 'usdt', 'usde'];

export const getTokenKey = ({ address, chainId }: Identified): string => `${address.toLowerCase()}:${chainId}`;

/**
 * Whether a token has the address of an EVM coin or of SOL. `isBridgeTokenNative` recognizes the native coins of all
 * networks.
 */
export const isNativeToken = ({ address }: Pick<BridgeToken, 'address'>): boolean =>
  address.toLowerCase() === ZERO_ADDRESS || address.includes('slip44:501');

export const isBridgeTokenNative = ({ address }: Pick<BridgeToken, 'address'>): boolean =>
  isNativeAddress(address) || /^[^/]+:[^/]+\/slip44:/.test(address);

/** On non-EVM chains, a token can have two forms of address, so the symbol is compared as well. */
export function isSameAsset(left: Identified & { symbol?: string }, right: Identified & { symbol?: string }): boolean {
  if (left.chainId !== right.chainId) return false;
  if (left.address.toLowerCase() === right.address.toLowerCase()) return true;
  return !isHex(left.chainId) && Boolean(right.symbol) && left.symbol === right.symbol;
}

export const isStablecoinSymbol = (symbol: string | undefined): boolean =>
  STABLECOIN_SYMBOLS.includes(symbol?.toLowerCase() ?? '');
