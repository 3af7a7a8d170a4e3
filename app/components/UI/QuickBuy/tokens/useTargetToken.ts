import { formatAddressToAssetId } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { apiClient } from '~/core/apiClient';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { BridgeToken } from '~/util/assets';
import { convertApiTokenToBridgeToken } from '~/util/swaps';
import type { QuickBuyTarget } from '../types';

/** The target as a token that can be traded. Nothing until its decimals are known: amounts are counted with them. */
export function useTargetToken({
  tokenAddress,
  tokenSymbol,
  tokenName,
  chain,
}: QuickBuyTarget): BridgeToken | undefined {
  const assetId = formatAddressToAssetId(tokenAddress, chain);
  const known = useSelector((state: RootState) => (assetId ? selectAssetsInfo(state)[assetId] : undefined));
  const { data: told } = useQuery(apiClient.token.getV3AssetsQueryOptions(assetId && !known ? [assetId] : []));
  const listed = told?.find((asset) => asset.assetId.toLowerCase() === assetId?.toLowerCase());
  const decimals = known?.decimals ?? listed?.decimals ?? (assetId?.includes('/slip44:60') ? 18 : undefined);
  const image = known?.image;
  return useMemo(() => {
    if (!assetId || decimals === undefined) return undefined;
    const token = { assetId, symbol: tokenSymbol, name: tokenName ?? tokenSymbol, decimals };
    return convertApiTokenToBridgeToken(token, image);
  }, [assetId, decimals, image, tokenName, tokenSymbol]);
}
