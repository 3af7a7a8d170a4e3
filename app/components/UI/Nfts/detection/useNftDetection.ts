import { useCallback } from 'react';
import { useDispatch } from 'react-redux';
import { setNftFetchingProgress } from '~/actions/collectibles';
import { EngineHolder } from '~/core/Engine/holder';
import { useNftDetectionChainIds } from './useNftDetectionChainIds';

/** Asks the index of NFTs for those of the selected account. It does nothing while the user has that switched off. */
export function useNftDetection() {
  const dispatch = useDispatch();
  const chainIdsToDetectNftsFor = useNftDetectionChainIds();
  const detectNfts = useCallback(async () => {
    const { NftDetectionController } = EngineHolder.context;
    if (!NftDetectionController.isEnabled) return;
    dispatch(setNftFetchingProgress(true));
    try {
      await NftDetectionController.detectNfts(chainIdsToDetectNftsFor);
    } finally {
      dispatch(setNftFetchingProgress(false));
    }
  }, [dispatch, chainIdsToDetectNftsFor]);
  return { detectNfts, chainIdsToDetectNftsFor };
}
