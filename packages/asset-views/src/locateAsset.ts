import type { AssetInfo } from '@nembra/asset-records';
import {
  type CaipAssetType,
  getChainIdOfAsset,
  getHexEvmChainId,
  getNativeTokenAddress,
  type Hex,
  isEvmAccountType,
  isStakingContractAssetId,
  keysOf,
  safeToChecksumAddress,
  toChecksumAddress,
} from '@nembra/primitives';
import type { AccountsById, AssetFields, EnabledNetworkMap } from './types';

export type EvmAsset = {
  assetId: CaipAssetType;
  chainId: Hex;
  /** Checksummed; `getNativeTokenAddress` for the native coin. */
  address: Hex;
  kind: 'native' | 'staked' | 'token';
  info: AssetInfo;
};

// Cache by metadata object: each balance change visits all assets again, but their metadata objects stay the same.
const located = new WeakMap<AssetInfo, EvmAsset>();

/** Finds chain, address and kind of an EVM asset. Undefined for other assets and without metadata. */
export function locateEvmAsset(
  assetId: CaipAssetType,
  { assetsInfo }: AssetFields<'assetsInfo'>,
): EvmAsset | undefined {
  const info = assetsInfo[assetId];
  if (!info) return undefined;
  const known = located.get(info);
  if (known?.assetId === assetId) return known;

  const chainId = getHexEvmChainId(getChainIdOfAsset(assetId));
  if (!chainId) return undefined;
  const isNative = info.type === 'native';
  const address = isNative
    ? toChecksumAddress(getNativeTokenAddress(chainId))
    : safeToChecksumAddress(assetId.slice(assetId.lastIndexOf(':') + 1));
  if (!address) return undefined;
  const kind = isStakingContractAssetId(assetId) ? 'staked' : isNative ? 'native' : 'token';
  const asset: EvmAsset = { assetId, chainId, address, kind, info };
  located.set(info, asset);
  return asset;
}

export function isEvmAssetId(assetId: CaipAssetType): boolean {
  return assetId.startsWith('eip155:');
}

/** Whether a chain is enabled. Accepts hex and CAIP-2 chain ids. */
export function isChainEnabled(networkMap: EnabledNetworkMap, chainId: string): boolean {
  const hexChainId = getHexEvmChainId(chainId);
  if (hexChainId) return networkMap.eip155?.[hexChainId] === true;
  return networkMap[chainId.slice(0, chainId.indexOf(':'))]?.[chainId] === true;
}

/** The accounts with balances or manually added assets, either on EVM chains or on the others. */
export function listHolders(
  { assetsBalance, customAssets, accounts }: AssetFields<'assetsBalance' | 'customAssets'> & { accounts: AccountsById },
  family: 'evm' | 'other',
): { account: AccountsById[string]; assetIds: CaipAssetType[] }[] {
  return [...new Set([...Object.keys(assetsBalance), ...Object.keys(customAssets)])].flatMap((accountId) => {
    const account = accounts[accountId];
    if (!account || isEvmAccountType(account.type) !== (family === 'evm')) return [];
    const assetIds = new Set([...keysOf(assetsBalance[accountId] ?? {}), ...(customAssets[accountId] ?? [])]);
    return [{ account, assetIds: [...assetIds] }];
  });
}
