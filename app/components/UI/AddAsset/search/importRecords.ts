import { getHexEvmChainId, parseCaipAssetType, ZERO_ADDRESS } from '@nembra/primitives';
import { getTrendingTokenImageUrl, type RwaData } from '~/util/assets';

/** A token that can be imported. */
export type ImportRecord = {
  /** Contract address on EVM chains (the zero address for the native coin); a CAIP-19 id on others. */
  address: string;
  /** Hex on EVM chains, CAIP-2 on others. */
  chainId: string;
  symbol: string;
  name?: string;
  decimals?: number;
  image?: string;
  aggregators?: string[];
  rwaData?: RwaData;
};

export function getTokenSearchRowKey({ chainId, address }: Pick<ImportRecord, 'chainId' | 'address'>): string {
  return `${chainId}-${address.toLowerCase()}`;
}

export function convertTrendingAssetsToImporAssets<Asset extends { assetId: string; symbol: string }>(
  assets: readonly Asset[],
): (Asset & ImportRecord)[] {
  return assets.map((asset) => {
    const { chainId, assetNamespace, assetReference } = parseCaipAssetType(asset.assetId);
    const hexChainId = getHexEvmChainId(chainId);
    const evmAddress = assetNamespace === 'slip44' ? ZERO_ADDRESS : assetReference;
    return {
      ...asset,
      address: hexChainId ? evmAddress : asset.assetId,
      chainId: hexChainId ?? chainId,
      image: getTrendingTokenImageUrl(asset.assetId),
    };
  });
}
