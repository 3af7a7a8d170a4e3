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
 * Where each chain has its pooled-staking contract. The build names them. Confirmations call an address of this table by
 * that name, so only one that was checked on its chain may enter.
 */
export const STAKING_CONTRACT_ADDRESS_BY_CHAINID: Readonly<Record<Hex, Hex>> = {};

/** Tells of the build's pools, before the first asset is looked at. */
export function setStakingContracts(contracts: Readonly<Record<Hex, Hex>>): void {
  Object.assign(STAKING_CONTRACT_ADDRESS_BY_CHAINID, contracts);
}

const TOKEN_NAMESPACES: Readonly<Record<string, string>> = {
  [KnownCaipNamespace.Solana]: 'token',
  [KnownCaipNamespace.Stellar]: 'asset',
  [KnownCaipNamespace.Tron]: 'trc20',
};

// Nearly every id arrives in its normal form already, and a full parse of each is slow on a phone.
const NORMAL_EVM_ASSET = /^eip155:[1-9]\d{0,31}\/(slip44:\d{1,32}|erc20:0x[\da-f]{40})$/;

/**
 * The one form under which an asset is stored: on EVM chains a decimal chain id and an address in lower case. Other
 * chains' references tell case apart and stay as they are. Fails for a text that is no CAIP-19 id.
 */
export function normalizeAssetId(assetId: string): CaipAssetType {
  if (NORMAL_EVM_ASSET.test(assetId)) return assetId as CaipAssetType;
  const { chain, chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  if (chain.namespace !== KnownCaipNamespace.Eip155) return assetId as CaipAssetType;
  return `${toEvmCaipChainId(formatChainIdToHex(chainId))}/${assetNamespace}:${assetReference.toLowerCase()}`;
}

/** The normal form of an asset id, and any other text as it is. */
export function safeNormalizeAssetId<Text extends string>(assetId: Text): Text | CaipAssetType {
  try {
    return normalizeAssetId(assetId);
  } catch {
    return assetId;
  }
}

/** "eip155:1/slip44:60" lies on "eip155:1". */
export function getChainIdOfAsset(assetId: string): CaipChainId {
  const end = assetId.indexOf('/');
  return (end === -1 ? assetId : assetId.slice(0, end)) as CaipChainId;
}

export function buildEvmCaip19AssetId(address: string, chainId: Hex): CaipAssetType {
  return `${toEvmCaipChainId(chainId)}/erc20:${address.toLowerCase()}`;
}

/**
 * The normal id of what lies at an address of a chain: the native coin for the addresses that stand for it, else a
 * token. An asset id in the place of the address is taken as one. Nothing when no id can be built.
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

/** `toAssetId` for a chain id in any form, which an asset id in the place of the address does not need. */
export function formatAddressToAssetId(address: string, chainId?: string | number): CaipAssetType | undefined {
  if (isCaipAssetType(address)) return safeNormalizeAssetId(address);
  try {
    return chainId === undefined ? undefined : toAssetId(address, formatChainIdToCaip(chainId));
  } catch {
    return undefined;
  }
}

/** Whether an id names a position in a pooled-staking contract, which is no token that could be sent. */
export function isStakingContractAssetId(assetId: string): boolean {
  return Object.entries(STAKING_CONTRACT_ADDRESS_BY_CHAINID).some(
    ([chainId, address]) => buildEvmCaip19AssetId(address, chainId as Hex) === safeNormalizeAssetId(assetId),
  );
}
