/*
 * Shows a carousel that mixes live games with the current markets of coin series. The two come
 * from separate hooks and are merged into one list; whether placeholders, an error, the cards or
 * nothing appears depends on the state of the games' query and on that list. The heading opens a
 * remotely configured link if there is an accepted one, and the live feed otherwise.
 */
import { useTailwind } from '@nembra/design-system';
import { PredictEventValues, type PredictMarketRecord, unwrapRemoteFeatureFlag } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { BuildConstants } from '~/constants/BuildConstants';
import { handleDeeplink, isAllowedPredictDeeplink } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { PredictMarketCard } from '../cards/PredictMarketCard';
import { PredictMarketCardSkeleton } from '../cards/PredictMarketCardSkeleton';
import { PREDICT_FEED_REGISTRY } from '../feeds/registry';
import { useOpenFeed } from '../frame/useOpenFeed';
import { Carousel } from '../parts/Carousel';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { usePredictMarketList } from '../queries/useMarketLists';
import { PredictHomeSelectorsIDs } from '../testIds';
import { interleaveLiveNowMarkets, LIVE_NOW_CRYPTO_SERIES } from './arrange';
import { SectionTitle } from './SectionTitle';
import { useLiveSeriesMarkets } from './useLiveSeriesMarkets';

export const PREDICT_LIVE_NOW_SECTION_TEST_IDS = {
  SECTION: PredictHomeSelectorsIDs.LIVE_NOW_SECTION,
  HEADER: 'predict-home-live-now-header',
  HEADER_CHEVRON: 'predict-home-live-now-header-chevron',
  CAROUSEL: 'predict-home-live-now-carousel',
  CARD_PREFIX: 'predict-home-live-now-card',
  SKELETON_PREFIX: 'predict-home-live-now-skeleton',
  PAGINATION_DOTS: 'predict-home-live-now-pagination-dots',
} as const;
const ids = PREDICT_LIVE_NOW_SECTION_TEST_IDS;

/** A remote flag can replace the section's link, but only with one that stays within predictions. */
const selectLiveNowLink = createSelector([selectRemoteFeatureFlags], ({ predictLiveNowLink }) => {
  // A missing flag becomes an empty object here, so both fields are undefined and no link results.
  const { enabled, link } = unwrapRemoteFeatureFlag(predictLiveNowLink) ?? {};
  // `seeAll` relies on this check and follows whatever link it gets. An `enabled` that is not
  // exactly `true`, such as the text `'true'`, or a link that is not accepted leaves the live feed
  // as the destination.
  return enabled === true && isAllowedPredictDeeplink(link) ? String(link) : undefined;
});

const { ENTRY_POINT, SECTION_ID, ACTION_TYPE } = PredictEventValues;
/**
 * Taken from the first static filter of the live feed's first tab, so reordering the registry
 * changes what this section requests. Without such a tab and filter, the module would throw while
 * loading.
 */
const LIVE_PARAMS = PREDICT_FEED_REGISTRY.live.tabs[0]!.filters.static[0]!.params;
const HEIGHT = 220;
/**
 * Applied before the merge, so coins do not use up this limit: of 14 games, 10 are merged with the
 * coins.
 */
const MOST_GAMES = 10;

/** Live games, and the current periods of coins. */
export function LiveNowSection() {
  const tw = useTailwind();
  const openFeed = useOpenFeed();
  const link = useSelector(selectLiveNowLink);
  const { markets: games, isLoading, error, refetch } = usePredictMarketList(LIVE_PARAMS);
  const coins = useLiveSeriesMarkets(LIVE_NOW_CRYPTO_SERIES);
  const markets = useMemo(() => interleaveLiveNowMarkets(games.slice(0, MOST_GAMES), coins), [games, coins]);

  const seeAll = () => {
    // Recorded before navigating, and in the same way for both destinations.
    EngineHolder.context.PredictController.trackHomeSectionInteraction({
      sectionId: SECTION_ID.LIVE_NOW,
      actionType: ACTION_TYPE.SEE_ALL,
      entryPoint: ENTRY_POINT.HOME_SECTION,
    });
    if (link) handleDeeplink(link, BuildConstants.DEEPLINKS.ORIGIN_CAROUSEL);
    else openFeed({ feedId: 'live', entryPoint: ENTRY_POINT.HOME_SECTION });
  };

  // The section stays during loading and after an error, to show placeholders or a retry button.
  // If the games fail but coins are there, the list is not empty and the coins are shown without
  // an error.
  if (!isLoading && !error && markets.length === 0) return null;
  return (
    <View style={tw('pb-6')} testID={ids.SECTION}>
      <SectionTitle
        title={strings('predict.home.live_now')}
        onPress={seeAll}
        testID={ids.HEADER}
        chevronTestID={ids.HEADER_CHEVRON}
      />
      {error && markets.length === 0 ? (
        <PredictOfflineState onRetry={refetch} testID={`${ids.SECTION}-error`} />
      ) : (
        <Carousel<PredictMarketRecord | undefined>
          data={isLoading ? PLACES : markets}
          keyExtractor={(market, index) => market?.id ?? String(index)}
          renderItem={(market, index) =>
            market ? (
              <PredictMarketCard
                market={market}
                isCarousel
                entryPoint={ENTRY_POINT.CAROUSEL}
                testID={`${ids.CARD_PREFIX}-${market.id}`}
              />
            ) : (
              <PredictMarketCardSkeleton isCarousel testID={`${ids.SKELETON_PREFIX}-${index}`} />
            )
          }
          minHeight={HEIGHT}
          testID={ids.CAROUSEL}
          dotsTestID={ids.PAGINATION_DOTS}
        />
      )}
    </View>
  );
}

/**
 * Two empty entries make the carousel draw two skeletons, which use their index as key because
 * they have no ID. They are shown while the games load, even if coins have already arrived. As a
 * constant outside the component, the array stays the same between renders.
 */
const PLACES = [undefined, undefined];
