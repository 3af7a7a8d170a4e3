import { useCallback, useRef } from 'react';
import { useStore } from 'react-redux';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { startReading } from './startReading';

/**
 * Tells which answers a hook may still use. Call the returned function before each request, with the subscription and,
 * for data in the store, the place that several hooks write to.
 */
export function useLatestRequest() {
  const store = useStore<RootState>();
  const newestRun = useRef(0);
  return useCallback(
    (subscriptionId: string, place?: string) => {
      newestRun.current += 1;
      const run = newestRun.current;
      const reading = place === undefined ? undefined : startReading(place);
      /** Returns false once another subscription is shown, or a later request for the same place was answered. */
      const isWanted = () =>
        !reading?.isOvertaken() && selectRewardsSubscriptionId(store.getState()) === subscriptionId;
      return {
        isWanted,
        /**
         * Also returns false while the hook's next request runs, which then reports failures and the end of loading.
         */
        isNewest: () => run === newestRun.current && isWanted(),
        noteAnswer: () => reading?.noteAnswer(),
      };
    },
    [store],
  );
}
