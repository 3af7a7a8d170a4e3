/*
 * Loads the earned-points events of one season page by page. The loader made here asks the
 * controller for a page, and the shared paging hook calls it with the subscription and cursor and
 * receives the event names too.
 */
import { useCallback } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import type { RewardsEventName } from '../hooks/useInvalidateByRewardEvents';
import { usePagedRewards } from '../hooks/usePagedRewards';

const EVENTS: readonly RewardsEventName[] = ['RewardsController:balanceUpdated', 'RewardsController:accountLinked'];

/** Returns the events that have earned points in a season, the newest first. */
export function usePointsEvents(seasonId: string) {
  // The loader keeps its identity until seasonId changes.
  const fetchPage = useCallback(
    (subscriptionId: string, cursor: string | null) =>
      EngineHolder.controllerMessenger.call('RewardsController:getPointsEvents', { seasonId, subscriptionId, cursor }),
    [seasonId],
  );
  return usePagedRewards(fetchPage, EVENTS);
}
