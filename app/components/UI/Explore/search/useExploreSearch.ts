import type { PerpsMarketData } from '@nembra/perps-controller';
import { rankMarketsByQuery } from '@nembra/perps-controller';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { usePredictMarketData, usePredictSearch } from '~/components/UI/Predict';
import { useTrendingTokens } from '~/components/UI/Trending';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { useSettled } from '~/hooks/useSettled';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { usePerpsFeed } from '../perps/usePerpsFeed';
import type { SiteData } from '../sites/siteTexts';
import { useSitesData } from '../sites/useSitesData';
import type { SearchFeedId } from './feeds';
import { useFoundTokens } from './useFoundTokens';

type ResultOf = {
  tokens: TrendingRowAsset;
  stocks: TrendingRowAsset;
  perps: PerpsMarketData;
  predictions: PredictMarketRecord;
  sites: SiteData;
};

export type SectionState<FeedId extends SearchFeedId = SearchFeedId> = {
  feedId: FeedId;
  items: readonly ResultOf[FeedId][];
  isLoading: boolean;
  hasFailed: boolean;
  /** Total number of results, if the feed reports it. */
  total?: number;
};

export type SearchSections = { [FeedId in SearchFeedId]: SectionState<FeedId> };

const PAUSE_MS = 300;
const SUGGESTED = 6;

/** Results of each feed for a text; without a text, what is popular now. A feed that fails leaves the others. */
export function useExploreSearch(typed: string, isReady = true): SearchSections {
  const text = typed.trim();
  const isEmpty = text === '';
  const suggest = isEmpty && isReady;
  const trending = useTrendingTokens({ isEnabled: suggest, limit: SUGGESTED });
  const stocks = useTrendingTokens({ kind: 'stocks', isEnabled: suggest, limit: SUGGESTED });
  const foundTokens = useFoundTokens(text, { kind: 'tokens' });
  const foundStocks = useFoundTokens(text, { kind: 'stocks' });
  const perps = usePerpsResults(text);
  const predictions = usePredictions(text, isReady);
  const sites = useSitesData(text);
  return {
    tokens: toSection('tokens', isEmpty ? trending : foundTokens, isReady),
    stocks: toSection('stocks', isEmpty ? stocks : foundStocks, isReady),
    perps: toSection('perps', perps, isReady),
    predictions: toSection('predictions', predictions, isReady),
    sites: toSection('sites', sites, isReady),
  };
}

const toSection = <FeedId extends SearchFeedId>(
  feedId: FeedId,
  { data, isLoading, isError = false }: { data: readonly ResultOf[FeedId][]; isLoading: boolean; isError?: boolean },
  isReady: boolean,
): SectionState<FeedId> => ({
  feedId,
  items: isReady ? data : [],
  isLoading: isLoading || !isReady,
  hasFailed: isError,
});

function usePerpsResults(text: string) {
  const { data, isLoading } = usePerpsFeed({ variant: 'all' });
  const found = useMemo(() => {
    const markets = data.map(({ market }) => market);
    // Only a few results are shown: without ranking, larger markets that merely contain "OP" would come before "OP"
    // itself.
    return rankMarketsByQuery(markets, text);
  }, [data, text]);
  return { data: found, isLoading };
}

function usePredictions(text: string, isReady: boolean) {
  const isOffered = useSelector(selectPredictEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && isOffered && isReady;
  const asked = useSettled(text, PAUSE_MS);
  const found = usePredictSearch(mayAsk ? asked : '');
  const trending = usePredictMarketData({ category: 'trending', pageSize: SUGGESTED, enabled: mayAsk && text === '' });
  if (text === '') return { data: mayAsk ? trending.marketData : [], isLoading: trending.isLoading };
  const isCurrent = text === asked;
  return { data: mayAsk && isCurrent ? found.markets : [], isLoading: mayAsk && (!isCurrent || found.isLoading) };
}
