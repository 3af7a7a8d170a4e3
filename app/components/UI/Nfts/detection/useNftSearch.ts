import { useCallback, useEffect } from 'react';
import { useSelector } from 'react-redux';
import { useThrottledFocusEffect } from '~/hooks/useThrottledFocusEffect';
import { selectNftOwner } from '~/selectors/nftController';
import { selectUseNftDetection } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { useNftDetection } from './useNftDetection';

const INTERVAL_MS = 60_000;

/** Keeps the list of NFTs up to date while a screen shows it. */
export function useNftSearch(): void {
  const { detectNfts } = useNftDetection();
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOn = useSelector(selectUseNftDetection) && mayAsk;
  const address = useSelector(selectNftOwner);
  const search = useCallback(() => {
    detectNfts().catch((error) => AppLogger.log('The search for NFTs failed', error));
  }, [detectNfts]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another account has other NFTs
  useEffect(() => {
    if (isOn) search();
  }, [isOn, search, address]);
  useThrottledFocusEffect(search, INTERVAL_MS);
}
