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

// Every change of one balance walks all assets again; their records stay the same objects meanwhile.
const located = new WeakMap<AssetInfo, EvmAsset>();

/** Where an asset of an EVM chain lies in the views by address. Nothing for other assets, and without its metadata. */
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

/** Takes a chain id in either form. */
export function isChainEnabled(networkMap: EnabledNetworkMap, chainId: string): boolean {
  const hexChainId = getHexEvmChainId(chainId);
  if (hexChainId) return networkMap.eip155?.[hexChainId] === true;
  return networkMap[chainId.slice(0, chainId.indexOf(':'))]?.[chainId] === true;
}

/** The accounts that hold or were given any asset, on EVM chains or on the others. */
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
