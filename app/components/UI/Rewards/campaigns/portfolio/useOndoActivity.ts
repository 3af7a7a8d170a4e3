import type { OndoActivity, OndoActivityPage } from '@nembra/rewards-controller';
import { useState } from 'react';
import { useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { useCampaignResource } from '../useCampaignResource';

type More = { first: OndoActivityPage; results: OndoActivity[]; cursor: string | null };

/** Returns the movements of the holding campaign: the first page, and the further pages that were loaded. */
export function useOndoActivity(campaignId: string) {
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const { data: first, isLoading, hasError, refetch } = useCampaignResource('ondoCampaignActivity', campaignId);
  const [loaded, setLoaded] = useState<More>();
  const [isLoadingMore, setLoadingMore] = useState(false);
  const [failedBehind, setFailedBehind] = useState<OndoActivityPage>();

  // Further pages belong to one first page. After another one, they would repeat or miss entries.
  const more = first && loaded?.first === first ? loaded : undefined;
  // The same applies to a failure, which must not be shown for another list, such as that of the next account.
  const hasFailed = first !== null && failedBehind === first;
  const cursor = more ? more.cursor : first?.has_more ? first.cursor : null;

  const loadMore = async () => {
    if (!first || !cursor || !subscriptionId || isLoadingMore) return;
    setLoadingMore(true);
    setFailedBehind(undefined);
    try {
      const page = await EngineHolder.context.RewardsController.getOndoCampaignActivity({
        campaignId,
        subscriptionId,
        cursor,
      });
      if (selectRewardsSubscriptionId(store.getState()) !== subscriptionId) return;
      // A page whose cursor leads to itself would be loaded forever.
      const next = page.has_more && page.cursor !== cursor && page.results.length > 0 ? page.cursor : null;
      setLoaded({ first, results: [...(more?.results ?? []), ...page.results], cursor: next });
    } catch {
      setFailedBehind(first);
    } finally {
      setLoadingMore(false);
    }
  };
  return {
    entries: [...(first?.results ?? []), ...(more?.results ?? [])],
    hasMore: cursor !== null,
    isLoading,
    hasError: hasError || hasFailed,
    loadMore: () => void loadMore(),
    refetch,
  };
}
