import type { Position } from '@nembra/social-controllers';
import { useQuery } from '@tanstack/react-query';

export const usePosition = (positionId: string) =>
  useQuery<Position>({ queryKey: ['SocialService:fetchPositionById', { positionId }] });
