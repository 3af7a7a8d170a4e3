/*
 * Starts a trace when the component mounts and ends it once the content is final, with the variant
 * shown. Readiness comes from the same function that picks the screen, with a stricter rule for a
 * candidate that is still null.
 */
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { endTrace, TraceName, trace } from '~/util/trace';
import { getRewardsTabContentState } from './getRewardsTabContentState';

/** Measures how long the tab takes to show its content. */
export function useRewardsTabPerformance({ isVersionBlocked }: { isVersionBlocked: boolean }): void {
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const candidateSubscriptionId = useSelector(({ rewards }: RootState) => rewards.candidateSubscriptionId);
  const { contentReady, variant } = getRewardsTabContentState({
    isVersionBlocked,
    subscriptionId,
    candidateSubscriptionId,
  });
  // Before the first request has begun, the content is not final.
  const isReady = contentReady && (isVersionBlocked || candidateSubscriptionId !== null);
  // The initializer runs during the first render, so the time before the effects run is measured
  // too.
  const [startTime] = useState(() => Date.now());
  useEffect(() => {
    trace({ name: TraceName.RewardsTabLoad, startTime });
  }, [startTime]);
  // Declared after the starting effect, so the trace has started even if the content is ready at
  // once.
  useEffect(() => {
    if (isReady) endTrace({ name: TraceName.RewardsTabLoad, data: { variant } });
  }, [isReady, variant]);
}
