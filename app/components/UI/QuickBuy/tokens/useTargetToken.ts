import type { BridgeToken } from '@nembra/bridge-controller';
import { formatAddressToAssetId } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { QuickBuyTarget } from '../types';
import { toTargetToken } from './toTargetToken';

const RETRY_MS = 3 * SECOND;

/** The target as a tradable token. Undefined until its decimals are known, because amounts depend on them. */
export function useTargetToken({ tokenAddress, tokenSymbol, tokenName, tokenDecimals, chain }: QuickBuyTarget): {
  targetToken: BridgeToken | undefined;
  isLookingUp: boolean;
} {
  const assetId = formatAddressToAssetId(tokenAddress, chain);
  const known = useSelector((state: RootState) => (assetId ? selectAssetsInfo(state)[assetId] : undefined));
  const { data: told, isSuccess } = useQuery({
    ...apiClient.token.getV3AssetsQueryOptions(assetId && !known ? [assetId] : []),
    refetchInterval: ({ state }) => (state.status === 'error' ? RETRY_MS : false),
  });
  const listed = told?.find((asset) => asset.assetId.toLowerCase() === assetId?.toLowerCase());
  const targetToken = useMemo(
    () => toTargetToken({ tokenAddress, tokenSymbol, tokenName, tokenDecimals, chain }, { known, listed }),
    [tokenAddress, tokenSymbol, tokenName, tokenDecimals, chain, known, listed],
  );
  return { targetToken, isLookingUp: !targetToken && assetId !== undefined && !isSuccess };
}
