import {
  Button,
  ButtonVariant,
  SectionHeader,
  Text,
  TextVariant,
  TitleSubpage,
  useTailwind,
} from '@nembra/design-system';
import { findLiveMarket, findNearestMarket, type PredictMarketRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { View } from 'react-native';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { canClaim, type MarketActions } from '../details/getBets';
import { getWinner } from '../details/getWinner';
import { MarketDetailsAbout } from '../details/MarketDetailsAbout';
import { PredictActionButtons } from '../details/PredictActionButtons';
import { ResolutionDetailsButton } from '../details/ResolutionDetailsButton';
import { useOpenedReport } from '../details/useOpenedReport';
import { formatTraded } from '../parts/formatTraded';
import { PredictPicture } from '../parts/PredictPicture';
import { predictMarketKeys } from '../queries/keys';
import { CryptoUpDownChartView } from './CryptoUpDownChartView';
import { CryptoUpDownPositionList } from './CryptoUpDownPositionList';
import { formatTime } from './formatTime';
import { MarketDetailsActionBar } from './MarketDetailsActionBar';
import type { Stretch } from './stretch';
import { TimeSlotPicker } from './TimeSlotPicker';
import { useSeriesMarkets } from './useSeriesMarkets';
import { useStretchPhase } from './useStretchPhase';

type Props = MarketActions & { stretch: Stretch };

/** Shows another market of the series on the same screen. */
function useShowMarket() {
  const navigation = useNavigation();
  const queryClient = useQueryClient();
  return useCallback(
    (market: PredictMarketRecord) => {
      const key = predictMarketKeys.detail(market.id);
      // The market from the list is shown at once, and marked as outdated so that it is read again.
      if (!queryClient.getQueryData(key)) queryClient.setQueryData(key, market, { updatedAt: 0 });
      navigation.setParams({ marketId: market.id, title: market.title, image: market.image } as never);
    },
    [navigation, queryClient],
  );
}

/**
 * A market on whether a coin rises within a short period: the price to beat, the current price, and the other periods
 * of the series.
 */
export function CryptoUpDownDetailsView({ market, positions, stretch }: Props) {
  const tw = useTailwind();
  const phase = useStretchPhase(stretch)!;
  const known = useSeriesMarkets({ seriesId: market.series[0]?.id, stretch });
  const show = useShowMarket();
  useOpenedReport(market, 'outcomes');
  // A market from long ago is not in the list, and is added at its start.
  const markets = useMemo(
    () => (known.some(({ id }) => id === market.id) ? known : [market, ...known]),
    [known, market],
  );
  return (
    <View style={tw('gap-4')} testID="predict-up-down-details">
      <TitleSubpage
        startAccessory={<PredictPicture image={market.image} size={48} />}
        title={market.series[0]?.title || market.title}
        bottomLabel={`${describeTime(stretch)} · ${formatTraded(market.volume)}`}
      />
      <View style={tw('-mx-6')}>
        <TimeSlotPicker markets={markets} selectedId={market.id} onSelect={show} />
      </View>
      <CryptoUpDownChartView market={market} stretch={stretch} phase={phase} />
      {phase === 'ended' ? <Result market={market} /> : null}
      {positions.length > 0 ? <CryptoUpDownPositionList market={market} positions={positions} /> : null}
      <View>
        <SectionHeader title={strings('predict.market_details.tab_about')} />
        <MarketDetailsAbout market={market} />
        <ResolutionDetailsButton />
      </View>
    </View>
  );
}

/** The result, or a note while the venue has not published it yet. */
function Result({ market: { outcomes } }: Pick<Props, 'market'>) {
  const winner = outcomes[0] && getWinner(outcomes[0]);
  return (
    <Text variant={TextVariant.HeadingSm} testID="predict-up-down-result">
      {winner ? strings('predict.up_down.result', { outcome: winner.title }) : strings('predict.up_down.deciding')}
    </Text>
  );
}

/** The buttons at the bottom: to claim, to bet, or to go to the current period. */
export function CryptoUpDownFooter({ market, positions, onBuyPress, stretch }: Props) {
  const phase = useStretchPhase(stretch);
  const known = useSeriesMarkets({ seriesId: market.series[0]?.id, stretch, enabled: phase === 'ended' });
  const show = useShowMarket();
  const [outcome] = market.outcomes;
  if (canClaim({ positions })) return <PredictActionButtons market={market} positions={positions} />;
  if (phase !== 'ended') return outcome && onBuyPress ? <MarketDetailsActionBar {...{ outcome, onBuyPress }} /> : null;
  const next = findLiveMarket(known) ?? findNearestMarket(known);
  if (!next || next.id === market.id) return null;
  return (
    <Button isFullWidth variant={ButtonVariant.Secondary} onPress={() => show(next)} testID="predict-up-down-go-live">
      {strings('predict.up_down.go_live')}
    </Button>
  );
}

/** "Dec 27, 3:20 PM to 3:25 PM". */
function describeTime({ startMs, endMs }: Stretch): string {
  const date = getIntlDateTimeFormatter(getLocaleLanguageCode(), { month: 'short', day: 'numeric' }).format(startMs);
  return strings('predict.up_down.time', { date, from: formatTime(startMs), to: formatTime(endMs) });
}
