import { Screen, Skeleton, useTailwind } from '@nembra/design-system';
import { PredictEventValues, type PredictMarketRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { EngineHolder } from '~/core/Engine/holder';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { presentOrigin } from '../entry/previewSheet';
import { useBuyPress } from '../entry/useBuyPress';
import type { PredictMarketDetailsParams } from '../frame/usePredictNavigation';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { useLiveGame } from '../queries/useLiveGame';
import { PredictGameOutcomesTab } from '../sports/PredictGameOutcomesTab';
import { PredictMarketDetailsSelectorsIDs as ids } from '../testIds';
import { MarketDetailsAbout } from './MarketDetailsAbout';
import { DetailsHeaderPlaceholder, MarketDetailsBar, MarketDetailsHeader } from './MarketDetailsHeader';
import { MarketDetailsOutcomes } from './MarketDetailsOutcomes';
import { MarketDetailsStatus } from './MarketDetailsStatus';
import { SportScoreboard } from './SportScoreboard';
import { usePredictMarket } from './usePredictMarket';

/** One market: what it asks, what stands on each answer, and by what it is decided. */
export function MarketDetailsScreen() {
  const { goBack } = useNavigation();
  const { marketId, title, image } = useParams<PredictMarketDetailsParams>();
  const { data: market, isError, refetch } = usePredictMarket({ id: marketId });
  const { isRefreshing, refresh } = useRefresh(refetch);
  useOpenedReport(market ?? undefined);
  return (
    <Screen
      testID={ids.SCREEN}
      header={<MarketDetailsBar onBack={goBack} />}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
    >
      {market ? (
        <MarketDetails market={market} />
      ) : (
        <>
          {title ? <MarketDetailsHeader title={title} image={image} /> : <DetailsHeaderPlaceholder />}
          {isError || market === null ? <PredictOfflineState onRetry={refetch} /> : <DetailsContentPlaceholder />}
        </>
      )}
    </Screen>
  );
}

const TABS = ['outcomes', 'about'] as const;

function MarketDetails({ market }: { market: PredictMarketRecord }) {
  const tw = useTailwind();
  const { entryPoint, ...origin } = useParams<PredictMarketDetailsParams>();
  const [tab, setTab] = useState<(typeof TABS)[number]>('outcomes');
  const game = useLiveGame(market.game);
  const press = useBuyPress({
    market,
    entryPoint: entryPoint ?? PredictEventValues.ENTRY_POINT.PREDICT_MARKET_DETAILS,
    ...presentOrigin(origin),
  });
  return (
    <View style={tw('gap-3')}>
      <MarketDetailsHeader title={market.title} image={market.image || market.outcomes[0]?.image} hasPicture={!game} />
      <MarketDetailsStatus market={market} />
      {game ? <SportScoreboard game={game} /> : null}
      <View style={tw('-mx-6')}>
        <TabsBar
          tabs={TABS.map((key) => ({ key, label: strings(`predict.market_details.tab_${key}`) }))}
          activeIndex={TABS.indexOf(tab)}
          onTabPress={(index) => setTab(TABS[index]!)}
          testID={ids.TABS}
        />
      </View>
      {tab === 'about' ? (
        <MarketDetailsAbout market={market} />
      ) : market.game ? (
        <PredictGameOutcomesTab outcomes={market.outcomes} game={market.game} onBuyPress={press} />
      ) : (
        <MarketDetailsOutcomes market={market} onBuyPress={press} />
      )}
    </View>
  );
}

function DetailsContentPlaceholder() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4 pt-4')} testID="predict-details-content-skeleton">
      <Skeleton width="50%" height={20} />
      <Skeleton height={140} />
      <Skeleton height={140} />
    </View>
  );
}

/** Tells once that the market was looked at. */
function useOpenedReport(market: PredictMarketRecord | undefined): void {
  const params = useParams<PredictMarketDetailsParams>();
  const report = useCallback(() => {
    if (!market) return;
    const { id, title, category, tags, slug, game } = market;
    const { entryPoint = PredictEventValues.ENTRY_POINT.PREDICT_FEED, ...origin } = params;
    const { transactionActiveAbTests: activeAbTests, ...screen } = presentOrigin(origin);
    EngineHolder.context.PredictController.trackMarketDetailsOpened({
      marketId: id,
      marketTitle: title,
      marketCategory: category,
      marketTags: tags.map((tag) => tag.slug),
      entryPoint,
      ...screen,
      marketSlug: slug,
      gameId: game?.id,
      gameStartTime: game?.startTime,
      gameLeague: game?.league,
      gameStatus: game?.status,
      gamePeriod: game?.period,
      gameClock: game?.elapsed,
      activeAbTests,
    });
  }, [market, params]);
  const [hasReported, setReported] = useState(false);
  useEffect(() => {
    if (hasReported || !market) return;
    setReported(true);
    report();
  }, [hasReported, market, report]);
}
