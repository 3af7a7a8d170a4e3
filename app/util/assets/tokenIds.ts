import { isTronSpecialAsset } from '@nembra/asset-views';
import { Slip44Service } from '@nembra/network-enablement-controller';
import {
  type CaipAssetType,
  formatAddressToAssetId,
  formatChainIdToHex,
  getHexEvmChainId,
  type Hex,
  isCaipAssetType,
  isHex,
  SPOT_PRICES_SUPPORT_INFO,
} from '@nembra/primitives';
import { NATIVE_SWAPS_TOKEN_ADDRESS } from '~/constants/assets';
import type { TokenI } from './types';

type TokenIdentity = Partial<Pick<TokenI, 'address' | 'chainId' | 'isNative' | 'isETH' | 'caipAssetId'>>;

/** Null if the token's address or chain does not give a valid id. */
export async function getCaipAssetIdForToken(token: TokenIdentity): Promise<CaipAssetType | null> {
  const { address = '', chainId, isNative, isETH } = token;
  if (!chainId) return null;
  if (isCaipAssetType(address)) return address;
  try {
    if (isNative || isETH) return await getNativeAssetId(formatChainIdToHex(chainId));
    const hexAddress = address.trim().replace(/^[\da-f]{40}$/i, '0x$&');
    return (isHex(hexAddress) && formatAddressToAssetId(hexAddress, chainId)) || null;
  } catch {
    return null;
  }
}

export async function getNativeAssetId(chainId: Hex): Promise<CaipAssetType> {
  const decimal = Number(chainId);
  return SPOT_PRICES_SUPPORT_INFO[chainId] ?? `eip155:${decimal}/slip44:${await Slip44Service.getEvmSlip44(decimal)}`;
}

/** The asset id with which a purchase of the token is started. */
export async function resolveBuyAssetId(token: TokenIdentity): Promise<CaipAssetType | undefined> {
  if (isCaipAssetType(token.caipAssetId)) return token.caipAssetId;
  return (await getCaipAssetIdForToken(token)) ?? (isCaipAssetType(token.address) ? token.address : undefined);
}

/** Undefined for a chain that is not an EVM chain. */
export function getMaybeHexChainId(chainId: string | undefined): Hex | undefined {
  if (!chainId) return undefined;
  return /^\d+$/.test(chainId) ? formatChainIdToHex(chainId) : getHexEvmChainId(chainId);
}

export function isSwapsNativeAsset(asset: { address?: string } | undefined): boolean {
  return asset?.address === NATIVE_SWAPS_TOKEN_ADDRESS;
}

export function isTradableToken(token: { address?: string }): boolean {
  return !isTronSpecialAsset(token.address);
}

/** An NFT's id may be stored as a number and given here as a string. */
export function compareTokenIds(one: number | string, other: number | string): boolean {
  return (typeof one === 'number' ? String(one) : one) === other;
}

export function tokenListToArray<Entry>(tokensByAddress: Record<string, Entry>): Entry[] {
  return Object.values(tokensByAddress);
}
