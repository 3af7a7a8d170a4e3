import type { Nft } from '@nembra/nft-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useShownNfts } from '~/components/UI/NftMedia';
import { selectNftOwner } from '~/selectors/nftController';
import type { RootState } from '~/store/types';

/** The NFTs of the grid, favourites first. */
export function useGridNfts(): Nft[] {
  const nfts = useShownNfts();
  const owner = useSelector(selectNftOwner)?.toLowerCase() ?? '';
  const favorites = useSelector((state: RootState) => state.collectibles.favorites[owner]);
  return useMemo(() => {
    const keys = new Set(
      Object.entries(favorites ?? {}).flatMap(([chainId, list]) => list.map((nft) => toKey({ ...nft, chainId }))),
    );
    const isFavorite = (nft: Nft) => keys.has(toKey(nft));
    return keys.size > 0 ? [...nfts.filter(isFavorite), ...nfts.filter((nft) => !isFavorite(nft))] : nfts;
  }, [nfts, favorites]);
}

export const toKey = ({ address, tokenId, chainId }: { address: string; tokenId: string; chainId: string }): string =>
  `${chainId}/${address.toLowerCase()}/${tokenId}`;
