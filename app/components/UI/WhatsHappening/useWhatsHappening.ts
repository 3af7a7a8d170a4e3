import { CACHE_DURATION_MS, type TrendItem } from '@nembra/ai-digest-controller';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectWhatsHappeningEnabled } from '~/selectors/featureFlagController/home';

export const WHATS_HAPPENING_QUERY_KEY = ['AiDigestController:fetchTrends'];
const NONE: readonly TrendItem[] = [];

export type WhatsHappening = {
  items: readonly TrendItem[];
  isEnabled: boolean;
  isLoading: boolean;
  isError: boolean;
  /** Reloads the news. When this fails, the old ones stay. */
  refetch(): Promise<void>;
};

/** The market news, newest first. */
export function useWhatsHappening(): WhatsHappening {
  const isEnabled = useSelector(selectWhatsHappeningEnabled);
  const client = useQueryClient();
  const { data, isLoading, isError } = useQuery({
    queryKey: WHATS_HAPPENING_QUERY_KEY,
    queryFn: () => EngineHolder.context.AiDigestController.fetchTrends(),
    enabled: isEnabled,
    staleTime: CACHE_DURATION_MS,
    // The home can stay open for days, since a fingerprint only lifts the lock screen off it.
    refetchOnWindowFocus: true,
  });
  const refetch = useCallback(async () => {
    if (!isEnabled) return;
    await client
      .fetchQuery({
        queryKey: WHATS_HAPPENING_QUERY_KEY,
        queryFn: () => EngineHolder.context.AiDigestController.fetchTrends({ isFresh: true }),
      })
      .catch(() => {});
  }, [client, isEnabled]);
  return { items: (isEnabled && data) || NONE, isEnabled, isLoading, isError: isError && !data, refetch };
}

/** Hides the section when there are no news, or when they failed to load and the section cannot show an error. */
export const isWhatsHappeningSectionVisible = (
  { isEnabled, isLoading, isError, items }: Omit<WhatsHappening, 'refetch'>,
  { tellsOfFailure }: { tellsOfFailure: boolean },
): boolean => isEnabled && (isLoading || items.length > 0 || (isError && tellsOfFailure));
