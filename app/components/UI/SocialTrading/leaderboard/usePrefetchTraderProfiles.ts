import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { prefetchTraderProfileData } from './queryKeys';
import type { RankedTrader } from './ranking';

const COUNT = 5;

/** Loads the profiles of the first traders in advance, so that they open at once. */
export function usePrefetchTraderProfiles(traders: readonly RankedTrader[]): void {
  const queryClient = useQueryClient();
  const ids = traders
    .slice(0, COUNT)
    .map(({ profileId }) => profileId)
    .join('\n');
  useEffect(() => {
    for (const id of ids ? ids.split('\n') : []) void prefetchTraderProfileData(queryClient, id);
  }, [queryClient, ids]);
}
