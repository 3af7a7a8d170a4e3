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

/** What a trader holds, or once held. Perps are left out where the wallet shows none. */
export function useTraderPositions(addressOrId: string, tab: PositionTab) {
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  const queryKey = (tab === 'open' ? buildOpenPositionsQueryKey : buildClosedPositionsQueryKey)(addressOrId);
  const { data, isPending, isError, refetch } = useQuery<{ positions: Position[] }>({ queryKey, staleTime });
  const positions = useMemo(
    () => data?.positions.filter((position) => hasPerps || !isPerpPosition(position)),
    [data, hasPerps],
  );
  return { positions, isLoading: isPending, isError, refetch };
}
