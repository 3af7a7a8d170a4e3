import { CACHE_DURATION_MS, type TrendItem } from '@nembra/ai-digest-controller';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectWhatsHappeningEnabled } from '~/selectors/featureFlagController/home';

const KEY = ['AiDigestController:fetchTrends'];
const NONE: readonly TrendItem[] = [];

export type WhatsHappening = {
  items: readonly TrendItem[];
  isEnabled: boolean;
  isLoading: boolean;
  isError: boolean;
  /** Asks anew. What is there stays if that fails. */
  refetch(): Promise<void>;
};

/** The market's news, newest first. */
export function useWhatsHappening(): WhatsHappening {
  const isEnabled = useSelector(selectWhatsHappeningEnabled);
  const client = useQueryClient();
  const { data, isLoading, isError } = useQuery({
    queryKey: KEY,
    queryFn: () => EngineHolder.context.AiDigestController.fetchTrends(),
    enabled: isEnabled,
    staleTime: CACHE_DURATION_MS,
  });
  const refetch = useCallback(async () => {
    if (!isEnabled) return;
    await client
      .fetchQuery({
        queryKey: KEY,
        queryFn: () => EngineHolder.context.AiDigestController.fetchTrends({ isFresh: true }),
      })
      .catch(() => {});
  }, [client, isEnabled]);
  return { items: (isEnabled && data) || NONE, isEnabled, isLoading, isError: isError && !data, refetch };
}

/** A section without news is left out, and so is one whose news cannot be had, unless it can say so. */
export const isWhatsHappeningSectionVisible = (
  { isEnabled, isLoading, isError, items }: Omit<WhatsHappening, 'refetch'>,
  { tellsOfFailure }: { tellsOfFailure: boolean },
): boolean => isEnabled && (isLoading || items.length > 0 || (isError && tellsOfFailure));
