import { useTailwind } from '@nembra/design-system';
import {
  findLiveMarket,
  PredictEventValues,
  type PredictMarketRecord,
  unwrapRemoteFeatureFlag,
} from '@nembra/predict-controller';
import { useQueries } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { BuildConstants } from '~/constants/BuildConstants';
import { handleDeeplink, isAllowedPredictDeeplink } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { strings } from '~/locales/i18n';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { PredictMarketCard } from '../cards/PredictMarketCard';
import { PredictMarketCardSkeleton } from '../cards/PredictMarketCardSkeleton';
import { PREDICT_FEED_REGISTRY } from '../feeds/registry';
import { useOpenFeed } from '../frame/useOpenFeed';
import { Carousel } from '../parts/Carousel';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { predictSeriesOptions } from '../queries/predictQueries';
import { usePredictMarketList } from '../queries/useMarketLists';
import { PredictHomeSelectorsIDs } from '../testIds';
import { interleaveLiveNowMarkets, LIVE_NOW_CRYPTO_SERIES } from './arrange';
import { SectionTitle } from './SectionTitle';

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

/** A remote flag may lead somewhere else than to the section's own feed, but not out of predictions. */
const selectLiveNowLink = createSelector([selectRemoteFeatureFlags], ({ predictLiveNowLink }) => {
  const { enabled, link } = unwrapRemoteFeatureFlag(predictLiveNowLink) ?? {};
  return enabled === true && isAllowedPredictDeeplink(link) ? String(link) : undefined;
});

const { ENTRY_POINT, SECTION_ID, ACTION_TYPE } = PredictEventValues;
const LIVE_PARAMS = PREDICT_FEED_REGISTRY.live.tabs[0]!.filters.static[0]!.params;
const HEIGHT = 220;
const MOST_GAMES = 10;
const SLOT_MS = 5 * 60_000;

/** Games that are played, and the coins' next minutes. */
export function LiveNowSection() {
  const tw = useTailwind();
  const openFeed = useOpenFeed();
  const link = useSelector(selectLiveNowLink);
  const { markets: games, isLoading, error, refetch } = usePredictMarketList(LIVE_PARAMS);
  const coins = useLiveCryptoMarkets();
  const markets = useMemo(() => interleaveLiveNowMarkets(games.slice(0, MOST_GAMES), coins), [games, coins]);

  const seeAll = () => {
    EngineHolder.context.PredictController.trackHomeSectionInteraction({
      sectionId: SECTION_ID.LIVE_NOW,
      actionType: ACTION_TYPE.SEE_ALL,
      entryPoint: ENTRY_POINT.HOME_SECTION,
    });
    if (link) handleDeeplink(link, BuildConstants.DEEPLINKS.ORIGIN_CAROUSEL);
    else openFeed({ feedId: 'live', entryPoint: ENTRY_POINT.HOME_SECTION });
  };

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

const PLACES = [undefined, undefined];

/** The markets of the series whose minutes run now. With the next slot comes the next market. */
function useLiveCryptoMarkets(): PredictMarketRecord[] {
  const [now, setNow] = useState(Date.now);
  const slot = Math.floor(now / SLOT_MS) * SLOT_MS;
  useInterval(() => setNow(Date.now()), { delay: 5000 });
  const answers = useQueries({
    queries: LIVE_NOW_CRYPTO_SERIES.map(({ id: seriesId }) =>
      predictSeriesOptions({
        seriesId,
        endDateMin: new Date(slot).toISOString(),
        endDateMax: new Date(slot + 6 * SLOT_MS).toISOString(),
      }),
    ),
    combine: collect,
  });
  return useMemo(
    () => answers.map((markets) => findLiveMarket(markets, now)).filter((market) => market !== undefined),
    [answers, now],
  );
}

const NONE: PredictMarketRecord[] = [];
const collect = (results: { data?: PredictMarketRecord[] }[]) => results.map(({ data }) => data ?? NONE);
