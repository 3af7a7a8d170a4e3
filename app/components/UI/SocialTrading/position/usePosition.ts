import type { Position } from '@nembra/social-controllers';
import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';
import { renewAnswers } from '../frame/renewAnswers';
import { isPerpPosition } from '../utils/positions';

/** Loads a position. A perps position from a link is left out if perps are off in this wallet. */
export function usePosition(positionId: string) {
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  const { data, isPending, refetch } = useQuery<Position>({
    queryKey: ['SocialService:fetchPositionById', { positionId }],
  });
  const readAgain = useCallback(async () => {
    await renewAnswers();
    await refetch();
  }, [refetch]);
  return { position: data && (hasPerps || !isPerpPosition(data)) ? data : undefined, isPending, readAgain };
}
