import {
  marketDataQueries,
  type NextFeedParams,
  type NextVenueEvent,
  type NextVenueFeedPage,
} from '@nembra/predict-controller';
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';

/** The pages of a feed. They are read again on each visit; the controller caches its answers for a while. */
export const useFeed = (venueId: string, feedId: string, params?: NextFeedParams) =>
  useInfiniteQuery({
    queryKey: marketDataQueries.getFeed(venueId, feedId, params).queryKey,
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextCursor }: NextVenueFeedPage) => nextCursor || undefined,
  });

export const useEvent = (venueId: string, eventId: string) =>
  useQuery<NextVenueEvent>({ queryKey: marketDataQueries.getEvent(venueId, eventId).queryKey });
