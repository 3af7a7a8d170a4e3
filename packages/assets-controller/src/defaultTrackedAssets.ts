import { type CaipAssetType, type CaipChainId, getChainIdOfAsset } from '@nembra/primitives';
import { keysOf } from './collections';
import type { AssetInfo } from './types';

/** One line for each, under its normal id. */
const DEFAULT_TRACKED_ASSETS: Readonly<Record<CaipAssetType, AssetInfo>> = {
  // Tempo has no coin of its own: without its dollar the network would show nothing at all.
  'eip155:4217/erc20:0x20c0000000000000000000000000000000000000': {
    type: 'erc20',
    symbol: 'pathUSD',
    name: 'pathUSD',
    decimals: 6,
  },
};

const assetIds = keysOf(DEFAULT_TRACKED_ASSETS);

export const CHAINS_WITH_DEFAULT_TRACKED_ASSETS: ReadonlySet<CaipChainId> = new Set(assetIds.map(getChainIdOfAsset));

export const DEFAULT_TRACKED_ASSETS_BY_CHAIN: ReadonlyMap<CaipChainId, readonly CaipAssetType[]> = new Map(
  [...CHAINS_WITH_DEFAULT_TRACKED_ASSETS].map((chainId) => [
    chainId,
    assetIds.filter((assetId) => getChainIdOfAsset(assetId) === chainId),
  ]),
);

export function getDefaultAssetMetadata(assetId: CaipAssetType): AssetInfo | undefined {
  return DEFAULT_TRACKED_ASSETS[assetId];
}
