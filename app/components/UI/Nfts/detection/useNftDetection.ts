import { useCallback } from 'react';
import { useDispatch } from 'react-redux';
import { setNftFetchingProgress } from '~/actions/collectibles';
import { EngineHolder } from '~/core/Engine/holder';
import { useNftDetectionChainIds } from './useNftDetectionChainIds';

let newestSearch: symbol | undefined;

/** Asks the index of NFTs for those of the selected account. It does nothing while the user has that switched off. */
export function useNftDetection() {
  const dispatch = useDispatch();
  const chainIdsToDetectNftsFor = useNftDetectionChainIds();
  const detectNfts = useCallback(async () => {
    const { NftDetectionController } = EngineHolder.context;
    if (!NftDetectionController.isEnabled) return;
    const search = Symbol('search');
    newestSearch = search;
    dispatch(setNftFetchingProgress(true));
    try {
      await NftDetectionController.detectNfts(chainIdsToDetectNftsFor);
    } finally {
      // The end of one for another account would say that this one has no NFTs, while they are still looked for.
      if (newestSearch === search) dispatch(setNftFetchingProgress(false));
    }
  }, [dispatch, chainIdsToDetectNftsFor]);
  return { detectNfts, chainIdsToDetectNftsFor };
}
