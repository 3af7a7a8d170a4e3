import { resemblesAddress } from './addresses';
import {
  type CaipAssetType,
  type CaipChainId,
  isCaipAssetType,
  KnownCaipNamespace,
  parseCaipAssetType,
  toEvmCaipChainId,
} from './caip';
import { formatChainIdToCaip, formatChainIdToHex } from './chainIdForms';
import type { Hex } from './hex';
import { getNativeTokenAddress, isNativeAddress, NATIVE_ASSETS } from './nativeAssets';

/**
 * The pooled-staking contract of each chain, as set in the build. Confirmations label an address of this table as the
 * staking contract, so add only addresses that were checked on their chain.
 */
export const STAKING_CONTRACT_ADDRESS_BY_CHAINID: Readonly<Record<Hex, Hex>> = {};

/** Sets the build's staking contracts. Call it before the first asset is processed. */
export function setStakingContracts(contracts: Readonly<Record<Hex, Hex>>): void {
  Object.assign(STAKING_CONTRACT_ADDRESS_BY_CHAINID, contracts);
}

const TOKEN_NAMESPACES: Readonly<Record<string, string>> = {
  [KnownCaipNamespace.Solana]: 'token',
  [KnownCaipNamespace.Stellar]: 'asset',
  [KnownCaipNamespace.Tron]: 'trc20',
};

// Nearly every id is already normalised, and parsing each one is slow on a phone.
const NORMAL_EVM_ASSET = /^eip155:[1-9]\d{0,31}\/(slip44:\d{1,32}|erc20:0x[\da-f]{40})$/;

/**
 * Returns the form in which an asset id is stored: on EVM chains a decimal chain id and an address in lower case.
 * References on other chains are case-sensitive and stay unchanged. Throws when the string is not a CAIP-19 id.
 */
export function normalizeAssetId(assetId: string): CaipAssetType {
  if (NORMAL_EVM_ASSET.test(assetId)) return assetId as CaipAssetType;
  const { chain, chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  if (chain.namespace !== KnownCaipNamespace.Eip155) return assetId as CaipAssetType;
  return `${toEvmCaipChainId(formatChainIdToHex(chainId))}/${assetNamespace}:${assetReference.toLowerCase()}`;
}

/** Normalises an asset id, and returns any other string unchanged. */
export function safeNormalizeAssetId<Text extends string>(assetId: Text): Text | CaipAssetType {
  try {
    return normalizeAssetId(assetId);
  } catch {
    return assetId;
  }
}

/** The chain of an asset id: "eip155:1" for "eip155:1/slip44:60". */
export function getChainIdOfAsset(assetId: string): CaipChainId {
  const end = assetId.indexOf('/');
  return (end === -1 ? assetId : assetId.slice(0, end)) as CaipChainId;
}

export function buildEvmCaip19AssetId(address: string, chainId: Hex): CaipAssetType {
  return `${toEvmCaipChainId(chainId)}/erc20:${address.toLowerCase()}`;
}

/**
 * The normalised id of the asset at an address: the native coin for the addresses that stand for it, else a token. An
 * asset id may be passed instead of the address. Returns undefined when no id can be built.
 */
export function toAssetId(address: string, chainId: CaipChainId): CaipAssetType | undefined {
  if (isCaipAssetType(address)) return safeNormalizeAssetId(address);
  const [namespace = ''] = chainId.split(':');
  if (namespace !== KnownCaipNamespace.Eip155) {
    if (isNativeAddress(address)) return NATIVE_ASSETS[chainId]?.assetId;
    const assetId = `${chainId}/${TOKEN_NAMESPACES[namespace]}:${address}`;
    return Object.hasOwn(TOKEN_NAMESPACES, namespace) && isCaipAssetType(assetId) ? assetId : undefined;
  }
  if (!/^eip155:(\d+|0x[\da-f]+)$/i.test(chainId)) return undefined;
  const hexChainId = formatChainIdToHex(chainId);
  const isNative = isNativeAddress(address) || address === getNativeTokenAddress(hexChainId);
  const nativeAssetId = isNative ? NATIVE_ASSETS[toEvmCaipChainId(hexChainId)]?.assetId : undefined;
  return nativeAssetId ?? (resemblesAddress(address) ? buildEvmCaip19AssetId(address, hexChainId) : undefined);
}

/**
 * Like `toAssetId`, but accepts a chain id in any form. It can be left out when an asset id is passed instead of the
 * address.
 */
export function formatAddressToAssetId(address: string, chainId?: string | number): CaipAssetType | undefined {
  if (isCaipAssetType(address)) return safeNormalizeAssetId(address);
  try {
    return chainId === undefined ? undefined : toAssetId(address, formatChainIdToCaip(chainId));
  } catch {
    return undefined;
  }
}

/** Whether the id is a position in a pooled-staking contract, which cannot be sent like a token. */
export function isStakingContractAssetId(assetId: string): boolean {
  return Object.entries(STAKING_CONTRACT_ADDRESS_BY_CHAINID).some(
    ([chainId, address]) => buildEvmCaip19AssetId(address, chainId as Hex) === safeNormalizeAssetId(assetId),
  );
}
