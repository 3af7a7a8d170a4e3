import { Screen, type ScreenProps, Skeleton, useTailwind } from '@nembra/design-system';
import { PredictEventValues, type PredictMarketRecord, type PredictPositionRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { EngineHolder } from '~/core/Engine/holder';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { presentOrigin } from '../entry/previewSheet';
import { type BuyPress, takesBets, useBuyPress, useCanBet } from '../entry/useBuyPress';
import type { PredictMarketDetailsParams } from '../frame/usePredictNavigation';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { usePredictPositions } from '../portfolio/usePredictPositions';
import { useLiveGame } from '../queries/useLiveGame';
import { PredictGameAboutSheet, PredictGameDetailsFooter } from '../sports/PredictGameDetailsFooter';
import { PredictGameOutcomesTab } from '../sports/PredictGameOutcomesTab';
import { PredictMarketDetailsSelectorsIDs as ids } from '../testIds';
import { hasActions } from './getBets';
import { MarketDetailsAbout } from './MarketDetailsAbout';
import { DetailsHeaderPlaceholder, MarketDetailsBar, MarketDetailsHeader } from './MarketDetailsHeader';
import { MarketDetailsOutcomes } from './MarketDetailsOutcomes';
import { MarketDetailsPositions } from './MarketDetailsPositions';
import { MarketDetailsStatus } from './MarketDetailsStatus';
import { DetailsButtonsPlaceholder, PredictActionButtons } from './PredictActionButtons';
import { PredictDetailsChart } from './PredictDetailsChart';
import { SportScoreboard } from './SportScoreboard';
import { usePredictMarket } from './usePredictMarket';

/** One market: what it asks, what stands on each answer, and by what it is decided. */
export function MarketDetailsScreen() {
  const { goBack } = useNavigation();
  const { marketId, title, image } = useParams<PredictMarketDetailsParams>();
  const { data: market, isError, refetch } = usePredictMarket({ id: marketId });
  const { isRefreshing, refresh } = useRefresh(refetch);
  useOpenedReport(market ?? undefined);
  const canBet = useCanBet();
  const refreshControl = <RefreshControl refreshing={isRefreshing} onRefresh={refresh} />;
  if (market) return <LoadedMarket market={market} refreshControl={refreshControl} />;
  return (
    <Screen
      testID={ids.SCREEN}
      header={<MarketDetailsBar onBack={goBack} />}
      footer={canBet && !isError ? <DetailsButtonsPlaceholder /> : null}
      refreshControl={refreshControl}
    >
      {title ? <MarketDetailsHeader title={title} image={image} /> : null}
      {!title && !isError ? <DetailsHeaderPlaceholder /> : null}
      {isError || market === null ? <PredictOfflineState onRetry={refetch} /> : <DetailsContentPlaceholder />}
    </Screen>
  );
}

function LoadedMarket({
  market,
  refreshControl,
}: { market: PredictMarketRecord } & Pick<ScreenProps, 'refreshControl'>) {
  const { goBack } = useNavigation();
  const { entryPoint, ...origin } = useParams<PredictMarketDetailsParams>();
  const { positions } = usePredictPositions({ marketId: market.id, livePriceUpdates: true });
  const onBuyPress = useBuyPress({
    market,
    entryPoint: entryPoint ?? PredictEventValues.ENTRY_POINT.PREDICT_MARKET_DETAILS,
    ...presentOrigin(origin),
  });
  const [isExplaining, setExplaining] = useState(false);
  const details = { market, positions, onBuyPress };
  const footer = market.game ? (
    <PredictGameDetailsFooter {...details} onInfoPress={() => setExplaining(true)} />
  ) : (
    <PredictActionButtons {...details} />
  );
  return (
    <View style={{ flex: 1 }}>
      <Screen
        testID={ids.SCREEN}
        header={<MarketDetailsBar onBack={goBack} />}
        footer={hasActions(details) ? footer : null}
        refreshControl={refreshControl}
      >
        <MarketDetails {...details} />
      </Screen>
      {isExplaining && market.game ? (
        <PredictGameAboutSheet market={market} game={market.game} onClose={() => setExplaining(false)} />
      ) : null}
    </View>
  );
}

type TabKey = 'positions' | 'outcomes' | 'about';
type DetailsProps = {
  market: PredictMarketRecord;
  positions: readonly PredictPositionRecord[];
  onBuyPress: BuyPress | undefined;
};

function MarketDetails({ market, positions, onBuyPress }: DetailsProps) {
  const tw = useTailwind();
  const [chosen, setChosen] = useState<TabKey>(positions.length > 0 ? 'positions' : 'outcomes');
  const game = useLiveGame(market.game);
  const tabs: TabKey[] = [...(positions.length > 0 ? (['positions'] as const) : []), 'outcomes', 'about'];
  // The last position may have been sold meanwhile.
  const tab = tabs.includes(chosen) ? chosen : 'outcomes';
  return (
    <View style={tw('gap-3')}>
      <MarketDetailsHeader title={market.title} image={market.image || market.outcomes[0]?.image} hasPicture={!game} />
      <MarketDetailsStatus market={market} />
      {game ? <SportScoreboard game={game} /> : null}
      {!game && market.outcomes.some(takesBets) ? <PredictDetailsChart market={market} /> : null}
      <View style={tw('-mx-6')}>
        <TabsBar
          tabs={tabs.map((key) => ({ key, label: strings(`predict.market_details.tab_${key}`) }))}
          activeIndex={tabs.indexOf(tab)}
          onTabPress={(index) => setChosen(tabs[index]!)}
          testID={ids.TABS}
        />
      </View>
      {tab === 'positions' ? <MarketDetailsPositions market={market} positions={positions} /> : null}
      {tab === 'about' ? <MarketDetailsAbout market={market} /> : null}
      {tab !== 'outcomes' ? null : market.game ? (
        <PredictGameOutcomesTab outcomes={market.outcomes} game={market.game} onBuyPress={onBuyPress} />
      ) : (
        <MarketDetailsOutcomes market={market} onBuyPress={onBuyPress} />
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
