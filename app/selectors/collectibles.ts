import type { NftIdentity } from '@nembra/nft-controller';
import { isSameAddress } from '@nembra/primitives';
import type { RootState } from '~/store/types';
import { selectNftOwner } from './nftController';

export const isNftFetchingProgressSelector = (state: RootState) => state.collectibles.isNftFetchingProgress;

export function selectIsFavoriteCollectible(state: RootState, { address, tokenId, chainId }: NftIdentity): boolean {
  const owner = selectNftOwner(state)?.toLowerCase() ?? '';
  const favorites = state.collectibles.favorites[owner]?.[chainId] ?? [];
  return favorites.some((one) => one.tokenId === tokenId && isSameAddress(one.address, address));
}
