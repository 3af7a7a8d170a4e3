import { useCallback } from 'react';
import { useDispatch } from 'react-redux';
import { setNftFetchingProgress } from '~/actions/collectibles';
import { EngineHolder } from '~/core/Engine/holder';
import { useNftDetectionChainIds } from './useNftDetectionChainIds';

let newestSearch: symbol | undefined;

/** Searches for the selected account's NFTs. Does nothing while detection is switched off. */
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
      // The end of an older search must not stop the loading state: this account would seem to have no NFTs.
      if (newestSearch === search) dispatch(setNftFetchingProgress(false));
    }
  }, [dispatch, chainIdsToDetectNftsFor]);
  return { detectNfts, chainIdsToDetectNftsFor };
}
