/*
 * Builds the query keys for a trader's profile and positions, and fills the query cache under them
 * ahead of time. The prefetched data is found again only under an equal key, so the sort and limit
 * inside the keys must be the same for the later reader.
 */
import type { QueryClient } from '@tanstack/react-query';

export const TRADER_POSITIONS_FETCH_LIMIT = 100;
export const TRADER_PROFILE_PREFETCH_STALE_TIME_MS = 30_000;

export const TRADER_PROFILE_QUERY_NAME = 'SocialService:fetchTraderProfile';
export const buildTraderProfileQueryKey = (addressOrId: string) =>
  [TRADER_PROFILE_QUERY_NAME, { addressOrId }] as const;
export const buildOpenPositionsQueryKey = (addressOrId: string) =>
  ['SocialService:fetchOpenPositions', { addressOrId, limit: TRADER_POSITIONS_FETCH_LIMIT }] as const;
export const buildClosedPositionsQueryKey = (addressOrId: string) =>
  ['SocialService:fetchClosedPositions', { addressOrId, sort: 'latest', limit: TRADER_POSITIONS_FETCH_LIMIT }] as const;

export const getTraderProfilePrefetchQueryKeys = (addressOrId: string) =>
  [
    buildTraderProfileQueryKey(addressOrId),
    buildOpenPositionsQueryKey(addressOrId),
    buildClosedPositionsQueryKey(addressOrId),
  ] as const;

/** Loads the data of a trader's profile in advance. If a request fails, the profile repeats it. */
export async function prefetchTraderProfileData(queryClient: QueryClient, addressOrId: string): Promise<void> {
  const staleTime = TRADER_PROFILE_PREFETCH_STALE_TIME_MS;
  // allSettled waits for all three requests whatever their outcome. Entries younger than 30
  // seconds are not fetched again, so repeated calls cost little.
  await Promise.allSettled(
    getTraderProfilePrefetchQueryKeys(addressOrId).map((queryKey) =>
      queryClient.prefetchQuery({ queryKey, staleTime }),
    ),
  );
}
