/*
 * Reads a trader's profile and positions through React Query, under keys built from the address or
 * id. The queries name no query function, so fetching relies on the query client's defaults. All
 * of them use the prefetch's stale time, so data loaded ahead under the same key is reused while
 * still fresh.
 */
import type { Position, TraderProfile } from '@nembra/social-controllers';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';
import {
  buildClosedPositionsQueryKey,
  buildOpenPositionsQueryKey,
  buildTraderProfileQueryKey,
  TRADER_PROFILE_PREFETCH_STALE_TIME_MS,
} from '../leaderboard/queryKeys';
import { isPerpPosition } from '../utils/positions';
import type { PositionTab } from './profileRules';

const staleTime = TRADER_PROFILE_PREFETCH_STALE_TIME_MS;

export const useTraderProfile = (addressOrId: string) =>
  useQuery<TraderProfile>({ queryKey: buildTraderProfileQueryKey(addressOrId), staleTime });

/** A trader's open or closed positions. Perps are left out if they are off in this wallet. */
export function useTraderPositions(addressOrId: string, tab: PositionTab) {
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  // Each tab has its own key, so switching tabs reads another cache entry and does not overwrite
  // the first.
  const queryKey = (tab === 'open' ? buildOpenPositionsQueryKey : buildClosedPositionsQueryKey)(addressOrId);
  const { data, isPending, isError, refetch } = useQuery<{ positions: Position[] }>({ queryKey, staleTime });
  // Stays undefined until there is data, which callers can tell from an empty list. The memo keeps
  // the same array between renders until the data or the flag changes.
  const positions = useMemo(
    () => data?.positions.filter((position) => hasPerps || !isPerpPosition(position)),
    [data, hasPerps],
  );
  return { positions, isLoading: isPending, isError, refetch };
}
