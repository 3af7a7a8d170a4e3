import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { type ListMarketsParams, PredictEventValues } from '@nembra/predict-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PredictMarketCard } from '../cards/PredictMarketCard';
import { PredictMarketCardSkeleton } from '../cards/PredictMarketCardSkeleton';
import { describeEmptyCategory } from '../feeds/MarketCards';
import { deduplicateSeriesMarkets } from '../feeds/marketFilters';
import { resolvePredictFeedDefaultFilter } from '../feeds/registry';
import { useOpenFeed } from '../frame/useOpenFeed';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { usePredictMarketList } from '../queries/useMarketLists';
import { PredictHomeSelectorsIDs } from '../testIds';
import { SectionTitle } from './SectionTitle';

export const PREDICT_TRENDING_SECTION_TEST_IDS = {
  SECTION: PredictHomeSelectorsIDs.TRENDING_SECTION,
  HEADER: 'predict-home-trending-header',
  HEADER_CHEVRON: 'predict-home-trending-header-chevron',
  CARD_PREFIX: 'predict-home-trending-card',
  SKELETON_PREFIX: 'predict-home-trending-skeleton',
  ERROR_STATE: 'predict-home-trending-error-state',
} as const;
const ids = PREDICT_TRENDING_SECTION_TEST_IDS;

export const TRENDING_DISPLAY_LIMIT = 5;
export const TRENDING_PARAMS: ListMarketsParams = resolvePredictFeedDefaultFilter('trending')?.params ?? {
  order: 'volume24hr',
  status: 'open',
  limit: 10,
};
const PLACES = ['one', 'two', 'three'];

export function usePredictTrendingSection() {
  const { markets, isLoading, error, refetch } = usePredictMarketList(TRENDING_PARAMS);
  const showEmptyState = !isLoading && (error !== null || markets.length === 0);
  // Without this, the markets of one series would take several of the few places.
  const shown = deduplicateSeriesMarkets(markets).slice(0, TRENDING_DISPLAY_LIMIT);
  return { markets: shown, isLoading, error, refetch, showEmptyState };
}

/** The most traded markets. */
export function TrendingSection() {
  const tw = useTailwind();
  const openFeed = useOpenFeed();
  const { markets, isLoading, error, refetch, showEmptyState } = usePredictTrendingSection();
  const entryPoint = PredictEventValues.ENTRY_POINT.HOME_SECTION;
  return (
    <View testID={ids.SECTION}>
      <SectionTitle
        title={strings('predict.category.trending')}
        onPress={() => openFeed({ feedId: 'trending', entryPoint })}
        testID={ids.HEADER}
        chevronTestID={ids.HEADER_CHEVRON}
      />
      {isLoading
        ? PLACES.map((place, index) => (
            <PredictMarketCardSkeleton key={place} testID={`${ids.SKELETON_PREFIX}-${index}`} />
          ))
        : null}
      {markets.map((market) => (
        <PredictMarketCard
          key={market.id}
          market={market}
          entryPoint={entryPoint}
          testID={`${ids.CARD_PREFIX}-${market.id}`}
        />
      ))}
      {showEmptyState && markets.length === 0 ? (
        error ? (
          <PredictOfflineState onRetry={refetch} testID={ids.ERROR_STATE} />
        ) : (
          <Text
            variant={TextVariant.BodyMd}
            color={TextColor.TextAlternative}
            style={tw('py-8 text-center')}
            testID={ids.ERROR_STATE}
          >
            {describeEmptyCategory(strings('predict.category.trending'))}
          </Text>
        )
      ) : null}
    </View>
  );
}
