import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { useSelector, useStore } from 'react-redux';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { type RewardsEventName, useInvalidateByRewardEvents } from './useInvalidateByRewardEvents';

export type RewardsResource<Data> = {
  /** What was last heard for the subscription that is shown. A failed refresh keeps it. */
  data: Data | undefined;
  isLoading: boolean;
  hasError: boolean;
  refetch(): Promise<void>;
};

type Loaded<Data> = { owner: string; data?: Data; isLoading: boolean; hasError: boolean };

const NO_EVENTS: readonly RewardsEventName[] = [];

/**
 * What a screen shows of the member's own rewards, read whenever the screen comes to the front and after `events`. An
 * answer for a subscription that is no longer shown is dropped. `load` and `events` have to stay the same.
 */
export function useRewardsResource<Data>(
  load: (subscriptionId: string) => Promise<Data>,
  events: readonly RewardsEventName[] = NO_EVENTS,
): RewardsResource<Data> {
  const store = useStore<RootState>();
  const owner = useSelector(selectRewardsSubscriptionId);
  const [loaded, setLoaded] = useState<Loaded<Data>>();
  const newestRun = useRef(0);

  const refetch = useCallback(async () => {
    if (!owner) return;
    newestRun.current += 1;
    const run = newestRun.current;
    const settle = (change: Partial<Loaded<Data>>) => {
      if (run !== newestRun.current || selectRewardsSubscriptionId(store.getState()) !== owner) return;
      setLoaded((before) => ({
        owner,
        isLoading: false,
        hasError: false,
        ...(before?.owner === owner && { data: before.data }),
        ...change,
      }));
    };
    settle({ isLoading: true });
    await load(owner).then(
      (data) => settle({ data }),
      () => settle({ hasError: true }),
    );
  }, [owner, load, store]);

  useFocusEffect(useCallback(() => void refetch(), [refetch]));
  useInvalidateByRewardEvents(
    events,
    useCallback(() => void refetch(), [refetch]),
  );

  const own = loaded?.owner === owner ? loaded : undefined;
  return { data: own?.data, isLoading: own?.isLoading ?? owner !== null, hasError: own?.hasError ?? false, refetch };
}
