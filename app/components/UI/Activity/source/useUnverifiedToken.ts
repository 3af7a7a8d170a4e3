import {
  type ActivityItem,
  getActivityTokenAddress,
  getKnownTokenMetadata,
  getMainToken,
} from '@nembra/activity-formatting';
import { canComeUnasked, isListedToken } from '@nembra/assets-controller';
import { type CaipAssetType, type CaipChainId, getChainIdOfAsset, safeNormalizeAssetId } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

const ASK_AGAIN_MS = 5 * SECOND;

/** The token of an item, where its name is only its own claim. Of a collectible the contract is not known. */
export function useUnverifiedToken(item: ActivityItem): { address?: string } | undefined {
  const { type } = item;
  const token = getMainToken(item);
  const chainId = token?.assetId ? getChainIdOfAsset(token.assetId) : item.chainId;
  const told = token?.assetId && safeNormalizeAssetId(token.assetId);
  const assetId = told && canComeUnasked(told as CaipAssetType) ? told : undefined;
  const address = assetId && getActivityTokenAddress({ assetId });
  const isUnverified = useIsContractUnverified({ chainId, address, assetId });

  // A collection can call itself "+3,000 USDC", and its name stands where an amount would.
  if (type === 'receive' && token && !token.assetId) return {};
  return isUnverified ? { address } : undefined;
}

type Contract = { chainId: CaipChainId; address: string | undefined; assetId: string | undefined };

/** Whether nobody vouches for a token of the history. */
export function useIsContractUnverified({ chainId, address, assetId }: Contract): boolean {
  const isInDoubt = useSelector(
    (state: RootState) =>
      !getKnownTokenMetadata(chainId, address) && selectIsTokenUnverified(state, { address, chainId }),
  );
  // The wallet's books know only what it has held, and the history is older than that.
  const { data: told } = useQuery({
    ...apiClient.token.getV3AssetsQueryOptions(assetId ? [assetId] : []),
    enabled: useSelector(selectBasicFunctionalityEnabled) && isInDoubt,
    // One answer that was lost must not leave a token in doubt for as long as the list is open.
    refetchInterval: ({ state }) => state.status === 'error' && ASK_AGAIN_MS,
  });
  return (
    isInDoubt && !told?.some((asset) => asset.assetId.toLowerCase() === assetId?.toLowerCase() && isListedToken(asset))
  );
}
