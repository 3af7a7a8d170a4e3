/*
 * Fetches the leaderboard for the chosen filters and returns it as ranked rows with its loading
 * and error states. The filters form the query key, so a change of filter reads another cache
 * entry.
 */
import type { Leader } from '@nembra/social-controllers';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';
import { getLeaderboardChains, type LeaderboardSort, type Timeframe, type TypeFilter } from './filters';
import { type RankedTrader, rankTradersByMetric, toTraderRow } from './ranking';

const LIMIT = 50;
/**
 * One shared array, so that the result keeps its identity while there is no data.
 */
const NOBODY: RankedTrader[] = [];

export type LeaderboardFilters = { type: TypeFilter; timeframe: Timeframe; sort: LeaderboardSort };

/**
 * The best traders for the given filters. The back end selects them by the same figure and period as the sort order
 * here.
 */
export function useTopTraders({ type, timeframe, sort }: LeaderboardFilters) {
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  // The sort value joins both filters: 'pnl' and '7d' give 'pnl7d'.
  const query = { sort: sort + timeframe, chains: getLeaderboardChains(type, hasPerps), limit: LIMIT };
  const { data, isPending, isError, isRefetchError, refetch } = useQuery<{ traders: Leader[] }>({
    queryKey: ['SocialService:fetchLeaderboard', query],
  });
  const traders = useMemo(
    () => (data ? rankTradersByMetric(data.traders.map(toTraderRow), sort) : NOBODY),
    [data, sort],
  );
  // With earlier data at hand, a failed refresh sets isStale and not hasFailed.
  return { traders, isLoading: isPending, hasFailed: isError && !data, isStale: isRefetchError, refetch };
}
