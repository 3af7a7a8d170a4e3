import type { Nft } from '@nembra/nft-controller';
import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { isNftFetchingProgressSelector } from '~/selectors/collectibles';
import { NftTestIds } from '../testIds';
import { CollectiblesEmptyState } from './CollectiblesEmptyState';
import { NftGridSkeleton } from './NftGridCell';

export type NftGridContentProps = {
  allFilteredCollectibles: readonly Nft[];
  nftRowList: ReactNode;
  goToAddCollectible: () => void;
  isAddNFTEnabled: boolean;
  isFullView?: boolean;
};

/** The grid of NFTs, or a placeholder when there are none. */
export function NftGridContent({
  allFilteredCollectibles,
  nftRowList,
  goToAddCollectible,
  isAddNFTEnabled,
  isFullView = false,
}: NftGridContentProps) {
  const isFetching = useSelector(isNftFetchingProgressSelector);
  if (allFilteredCollectibles.length > 0) return nftRowList;
  if (isFetching) return <NftGridSkeleton isFullView={isFullView} />;
  return (
    <CollectiblesEmptyState
      onAction={goToAddCollectible}
      actionButtonProps={{ testID: NftTestIds.IMPORT_BUTTON, isDisabled: !isAddNFTEnabled }}
      twClassName="mx-auto mt-4"
      testID={NftTestIds.EMPTY_STATE}
    />
  );
}
