import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { type RewardsEventName, useInvalidateByRewardEvents } from './useInvalidateByRewardEvents';
import { useLatestRequest } from './useLatestRequest';

export type RewardsResource<Data> = {
  /** The last data for the shown subscription. They stay if a refresh fails. */
  data: Data | undefined;
  isLoading: boolean;
  hasError: boolean;
  refetch(): Promise<void>;
};

type Loaded<Data> = { owner: string; data?: Data; isLoading: boolean; hasError: boolean };

const NO_EVENTS: readonly RewardsEventName[] = [];

/**
 * Returns the member's own data, loaded whenever the screen gets the focus and after `events`. An answer for a
 * subscription that is no longer shown is dropped. `load` and `events` must be stable.
 */
export function useRewardsResource<Data>(
  load: (subscriptionId: string) => Promise<Data>,
  events: readonly RewardsEventName[] = NO_EVENTS,
): RewardsResource<Data> {
  const owner = useSelector(selectRewardsSubscriptionId);
  const [loaded, setLoaded] = useState<Loaded<Data>>();
  const beginRequest = useLatestRequest();

  const refetch = useCallback(async () => {
    if (!owner) return;
    const request = beginRequest(owner);
    const settle = (change: Partial<Loaded<Data>>) => {
      if (!request.isNewest()) return;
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
  }, [owner, load, beginRequest]);

  useFocusEffect(useCallback(() => void refetch(), [refetch]));
  useInvalidateByRewardEvents(
    events,
    useCallback(() => void refetch(), [refetch]),
  );

  const own = loaded?.owner === owner ? loaded : undefined;
  return { data: own?.data, isLoading: own?.isLoading ?? owner !== null, hasError: own?.hasError ?? false, refetch };
}
