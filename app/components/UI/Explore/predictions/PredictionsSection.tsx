import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { usePredictMarketData } from '~/components/UI/Predict';
import { type RefreshSignal, useFeedRefresh } from '~/components/UI/Trending';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { navigateToExplorePredictionsList } from '../marketLists';
import { ExploreFeedSection } from '../parts/ExploreFeedSection';
import { ExploreTileCarousel } from '../parts/ExploreTileCarousel';
import { PredictionCarouselRowItem, PredictionsSkeleton } from './PredictionItems';

const MOST_CARDS = 6;
const CARD = { width: 296, minHeight: 208 } as const;

type Props = {
  title: string;
  category: 'trending' | 'crypto' | 'politics';
  tabName: string;
  refresh?: RefreshSignal;
};

/** The most popular predictions of one category. */
export function PredictionsSection({ title, category, tabName, refresh }: Props) {
  const navigation = useNavigation<NavigationReference>();
  const isOffered = useSelector(selectPredictEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && isOffered;
  const { marketData, isLoading, refetch } = usePredictMarketData({ category, pageSize: MOST_CARDS, enabled: mayAsk });
  useFeedRefresh(refresh, () => mayAsk && refetch({ cancelRefetch: false }));
  const markets = mayAsk ? marketData.slice(0, MOST_CARDS) : [];
  const viewAll = () => navigateToExplorePredictionsList(navigation, category);
  return (
    <ExploreFeedSection
      data={markets}
      isLoading={isLoading}
      title={title}
      onViewAll={viewAll}
      testID={`section-header-view-all-predictions-${category}`}
      tabName={tabName}
      sectionName={`predictions_${category}`}
    >
      <ExploreTileCarousel
        data={markets}
        isLoading={isLoading}
        keyExtractor={({ id }) => id}
        Skeleton={CardSkeleton}
        renderItem={(market) => (
          <View style={CARD}>
            <PredictionCarouselRowItem market={market} testIdPrefix={`explore-prediction-${category}`} />
          </View>
        )}
        onViewMore={viewAll}
        pageWidth={CARD.width}
        testID={`explore-predictions-${category}-carousel`}
      />
    </ExploreFeedSection>
  );
}

const CardSkeleton = () => (
  <View style={CARD}>
    <PredictionsSkeleton />
  </View>
);
