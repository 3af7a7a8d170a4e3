import { Screen, type ScreenProps, useTailwind, useThemeColors } from '@nembra/design-system';
import { PredictEventValues, type PredictMarketRecord, PredictMarketStatus } from '@nembra/predict-controller';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { useInterval } from '~/hooks/useInterval';
import { useRefresh } from '~/hooks/useRefresh';
import { useParams } from '~/util/navigation/navUtils';
import { presentOrigin } from '../entry/previewSheet';
import { takesBets, useBuyPress, useCanBet } from '../entry/useBuyPress';
import type { PredictMarketDetailsParams } from '../frame/usePredictNavigation';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { isOpenPosition, usePredictPositions } from '../portfolio/usePredictPositions';
import { PredictGameDetailsContent } from '../sports/PredictGameDetailsContent';
import { PredictGameAboutSheet, PredictGameDetailsFooter } from '../sports/PredictGameDetailsFooter';
import { PredictMarketDetailsSelectorsIDs as ids } from '../testIds';
import { CryptoUpDownDetailsView, CryptoUpDownFooter } from '../upDown/CryptoUpDownDetailsView';
import { getStretch } from '../upDown/stretch';
import { useStretchPhase } from '../upDown/useStretchPhase';
import { DetailsContentPlaceholder } from './DetailsContentPlaceholder';
import { hasActions } from './getBets';
import { DetailsHeaderPlaceholder, MarketDetailsBar, MarketDetailsHeader } from './MarketDetailsHeader';
import { MarketDetailsStatus } from './MarketDetailsStatus';
import { type MarketDetailsProps, MarketDetailsTabs } from './MarketDetailsTabs';
import { DetailsButtonsPlaceholder, PredictActionButtons } from './PredictActionButtons';
import { PredictDetailsChart } from './PredictDetailsChart';
import { shareMarket } from './shareMarket';
import { usePredictMarket } from './usePredictMarket';

/** A market with its question, prices and rules. */
export function MarketDetailsScreen() {
  const { goBack } = useNavigation();
  const { marketId, title, image } = useParams<PredictMarketDetailsParams>();
  const { data: market, isError, refetch } = usePredictMarket({ id: marketId, isWatched: useIsFocused() });
  const { isRefreshing, refresh } = useRefresh(refetch);
  const canBet = useCanBet();
  const refreshControl = <RefreshControl refreshing={isRefreshing} onRefresh={refresh} />;
  if (market) return <LoadedMarket market={market} refetchMarket={refetch} refreshControl={refreshControl} />;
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

/** The venue pays out some time after the market is decided. */
const PAYOUT_INTERVAL_MS = 5000;

function LoadedMarket({
  market,
  refetchMarket,
  refreshControl,
}: { market: PredictMarketRecord; refetchMarket: () => unknown } & Pick<ScreenProps, 'refreshControl'>) {
  const { goBack } = useNavigation();
  const { 'success-default': successColor = '' } = useThemeColors();
  const { entryPoint, ...origin } = useParams<PredictMarketDetailsParams>();
  // The venue lists a position under the event of its market. Many markets of a game belong to related events.
  const marketIds = useMemo(() => [market.id, ...(market.childMarketIds ?? [])], [market]);
  const { positions, refetch } = usePredictPositions({ marketIds, livePriceUpdates: true });
  const awaitsPayout = market.status === PredictMarketStatus.CLOSED && positions.some(isOpenPosition);
  const isFocused = useIsFocused();
  useInterval(refetch, { delay: awaitsPayout && isFocused ? PAYOUT_INTERVAL_MS : undefined });
  // A position that can be claimed shows that its outcome is decided, so the market is read again.
  const claimableCount = positions.filter(({ claimable }) => claimable).length;
  const readAgain = useEffectEvent(refetchMarket);
  useEffect(() => {
    if (claimableCount > 0) void readAgain();
  }, [claimableCount]);
  const onBuyPress = useBuyPress({
    market,
    entryPoint: entryPoint ?? PredictEventValues.ENTRY_POINT.PREDICT_MARKET_DETAILS,
    ...presentOrigin(origin),
  });
  const [isExplaining, setExplaining] = useState(false);
  const stretch = getStretch(market);
  // From a period that has ended, the user can go on to the current one.
  const hasFooter = useStretchPhase(stretch) === 'ended';
  const details = { market, positions, onBuyPress };
  const footer = stretch ? (
    <CryptoUpDownFooter {...details} stretch={stretch} />
  ) : market.game ? (
    <PredictGameDetailsFooter {...details} onInfoPress={() => setExplaining(true)} />
  ) : (
    <PredictActionButtons {...details} />
  );
  return (
    <View style={{ flex: 1 }}>
      <Screen
        testID={ids.SCREEN}
        header={<MarketDetailsBar onBack={goBack} onShare={() => void shareMarket(market.id, successColor)} />}
        footer={hasFooter || hasActions(details) ? footer : null}
        refreshControl={refreshControl}
      >
        {stretch ? (
          <CryptoUpDownDetailsView {...details} stretch={stretch} />
        ) : market.game ? (
          <PredictGameDetailsContent {...details} game={market.game} />
        ) : (
          <MarketDetails {...details} />
        )}
      </Screen>
      {isExplaining && market.game ? (
        <PredictGameAboutSheet market={market} game={market.game} onClose={() => setExplaining(false)} />
      ) : null}
    </View>
  );
}

function MarketDetails(details: MarketDetailsProps) {
  const tw = useTailwind();
  const { market } = details;
  return (
    <View style={tw('gap-3')}>
      <MarketDetailsHeader title={market.title} image={market.image || market.outcomes[0]?.image} />
      <MarketDetailsStatus market={market} />
      {market.outcomes.some(takesBets) ? <PredictDetailsChart market={market} /> : null}
      <MarketDetailsTabs {...details} />
    </View>
  );
}
