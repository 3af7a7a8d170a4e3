import { AnimationDuration, Screen, SectionDivider, Text, TextVariant, useTailwind } from '@nembra/design-system';
import {
  PredictEventValues,
  PredictFeedBannerPosition,
  PredictFeedCarouselSchema,
  parse,
  unwrapRemoteFeatureFlag,
} from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import Animated, { useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { EngineHolder } from '~/core/Engine/holder';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { selectPredictPortfolioModuleEnabledFlag } from '~/selectors/featureFlagController/predict';
import { useParams } from '~/util/navigation/navUtils';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { MarketSearchOverlay } from '../feeds/MarketSearchOverlay';
import { useFeedReport } from '../feeds/PredictFeedScreen';
import type { PredictMarketListParams } from '../frame/usePredictNavigation';
import { PredictOnItsWay } from '../money/PredictOnItsWay';
import { PredictHeader } from '../parts/PredictHeader';
import { PredictBalance } from '../portfolio/PredictBalance';
import { PredictPortfolioModule } from '../portfolio/PredictPortfolioModule';
import { WithdrawUnavailableSheet } from '../portfolio/WithdrawUnavailableSheet';
import { PredictHomeSelectorsIDs as ids } from '../testIds';
import { CategoriesSection } from './CategoriesSection';
import { FeaturedCarousel } from './FeaturedCarousel';
import { LiveNowSection } from './LiveNowSection';
import { PopularTodaySection } from './PopularTodaySection';
import { PredictFeedBanner } from './PredictFeedBanner';
import { createSectionViewTracker } from './sectionViews';
import { TrendingSection } from './TrendingSection';
import { PREDICT_HEADER_STACKED_TEST_IDS, usePredictStackedHeader } from './usePredictStackedHeader';

const Position = PredictFeedBannerPosition;

const selectCarousel = createSelector([selectRemoteFeatureFlags], ({ predictFeaturedCarousel }) =>
  parse(PredictFeedCarouselSchema, unwrapRemoteFeatureFlag(predictFeaturedCarousel), { enabled: false }),
);

/** The start screen of predictions. */
export function PredictHomeScreen() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { entryPoint } = useParams<PredictMarketListParams>();
  const queryClient = useQueryClient();
  const carousel = useSelector(selectCarousel);
  const hasPortfolio = useSelector(selectPredictPortfolioModuleEnabledFlag);
  const [isExplaining, setExplaining] = useState(false);
  const explainWithdraw = useCallback(() => setExplaining(true), []);
  const [isSearching, setSearching] = useState(false);
  const closeSearch = useCallback(() => setSearching(false), []);
  const { scrollY, titleSectionHeight, onScroll, setTitleSectionHeight } = usePredictStackedHeader();
  const { isRefreshing, refresh } = useRefresh(
    useCallback(() => queryClient.refetchQueries({ queryKey: ['predict'], type: 'active' }), [queryClient]),
  );
  const tracker = useSectionTracker();
  useFeedReport({ feedId: 'home', entryPoint });
  const compactTitle = useAnimatedStyle(() => {
    const isAway = titleSectionHeight.value > 0 && scrollY.value >= titleSectionHeight.value;
    return { opacity: withTiming(isAway ? 1 : 0, { duration: AnimationDuration.Fast }) };
  }, []);

  const section = (id: string, children: ReactNode) => (
    <View onLayout={({ nativeEvent: { layout } }) => tracker.setLayout(id, { top: layout.y, height: layout.height })}>
      {children}
    </View>
  );
  return (
    <View style={tw('flex-1')}>
      <Screen
        isScrollable={false}
        hasGutter={false}
        testID={ids.CONTAINER}
        header={
          <PredictHeader
            onBack={goBack}
            onSearch={() => setSearching(true)}
            testIDs={ids}
            testID={PREDICT_HEADER_STACKED_TEST_IDS.HEADER}
          >
            <Animated.View aria-hidden style={[tw('flex-1'), compactTitle]}>
              <Text variant={TextVariant.HeadingSm} testID={PREDICT_HEADER_STACKED_TEST_IDS.COMPACT_TITLE}>
                {strings('predict.title')}
              </Text>
            </Animated.View>
          </PredictHeader>
        }
      >
        <Animated.ScrollView
          onScroll={onScroll}
          onMomentumScrollEnd={({ nativeEvent }) => tracker.setScrollY(nativeEvent.contentOffset.y)}
          onScrollEndDrag={({ nativeEvent }) => tracker.setScrollY(nativeEvent.contentOffset.y)}
          onLayout={({ nativeEvent }) => tracker.setViewportHeight(nativeEvent.layout.height)}
          scrollEventThrottle={16}
          showsVerticalScrollIndicator={false}
          refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
          contentContainerStyle={tw('px-6 pb-8')}
          testID={ids.SCROLL}
        >
          <Text
            variant={TextVariant.PageHeading}
            accessibilityRole="header"
            style={tw('pb-4')}
            onLayout={({ nativeEvent }) => setTitleSectionHeight(nativeEvent.layout.height)}
          >
            {strings('predict.title')}
          </Text>
          <PredictOnItsWay />
          {hasPortfolio ? null : section('balance', <PredictBalance onDepositWalletWithdrawPress={explainWithdraw} />)}
          <PredictFeedBanner position={Position.AfterBalance} />
          {carousel.enabled ? section('featured_carousel', <FeaturedCarousel limit={carousel.limit} />) : null}
          <PredictFeedBanner position={Position.AfterFeaturedCarousel} />
          <PredictFeedBanner position={Position.BeforePortfolio} />
          {hasPortfolio
            ? section('portfolio', <PredictPortfolioModule onDepositWalletWithdrawPress={explainWithdraw} />)
            : null}
          <PredictFeedBanner position={Position.AfterPortfolio} />
          <SectionDivider twClassName="mb-4" />
          {section('live_now', <LiveNowSection />)}
          <PredictFeedBanner position={Position.AfterLiveNow} />
          {section('categories', <CategoriesSection />)}
          <PredictFeedBanner position={Position.AfterCategories} />
          {section('popular_today', <PopularTodaySection />)}
          <PredictFeedBanner position={Position.AfterPopularToday} />
          {section('trending', <TrendingSection />)}
          <PredictFeedBanner position={Position.AfterTrending} />
        </Animated.ScrollView>
      </Screen>
      {isExplaining ? <WithdrawUnavailableSheet onClose={() => setExplaining(false)} /> : null}
      {isSearching ? <MarketSearchOverlay onClose={closeSearch} /> : null}
    </View>
  );
}

/** Reports each section that the user has looked at. */
function useSectionTracker() {
  const [tracker] = useState(() =>
    createSectionViewTracker({
      onViewed: (sectionId) =>
        EngineHolder.context.PredictController.trackHomeSectionInteraction({
          sectionId,
          actionType: PredictEventValues.ACTION_TYPE.VIEWED,
          entryPoint: PredictEventValues.ENTRY_POINT.HOME_SECTION,
        }),
    }),
  );
  useEffect(() => tracker.destroy, [tracker]);
  return tracker;
}
