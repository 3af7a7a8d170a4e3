/*
 * Shows a coin's up or down market as a card with its live price, price to beat, sparkline and two
 * buy buttons. The outer component picks the market: the given one while its period is live,
 * otherwise one from the same series. The card below it handles opening and buying, with prices by
 * token. The head holds the coin's ticks in its own state and derives the direction, colour and
 * line from them, so a tick stays within the head.
 */
import {
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import {
  findLiveMarket,
  findNearestMarket,
  getPredictBuyPrice,
  type PredictMarketRecord,
} from '@nembra/predict-controller';
import { useIsFocused } from '@react-navigation/native';
import { memo, useMemo, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { CardFrame } from '../../cards/CardFrame';
import type { PredictMarketCardProps } from '../../cards/types';
import { useMarketCard } from '../../cards/useMarketCard';
import { takesBets } from '../../entry/useBuyPress';
import { formatTraded } from '../../parts/formatTraded';
import { PredictPicture } from '../../parts/PredictPicture';
import { PriceButton } from '../../parts/PriceButton';
import { useLiveMarketPrices } from '../../queries/useLiveMarketPrices';
import { formatCoinPrice } from '../CryptoUpDownChartView';
import { formatTime } from '../formatTime';
import { getLivePointTime, type LivelinePoint, mergeLivelinePoints } from '../livePoints';
import { getStretch, type Stretch } from '../stretch';
import { TimeLeft } from '../TimeSlotPicker';
import { useCryptoTargetPrice } from '../useCryptoTargetPrice';
import { useLiveCryptoPrices } from '../useLiveCryptoPrices';
import { useSeriesMarkets } from '../useSeriesMarkets';
import { useStretchPhase } from '../useStretchPhase';
import { Sparkline } from './Sparkline';
import { SPARKLINE_HEIGHT, SPARKLINE_WINDOW_SECS } from './sparkline';
import { TargetDirectionGlyph } from './TargetDirectionGlyph';

type Props = PredictMarketCardProps & { stretch: Stretch };

/** The card of a coin's current period. When the period ends, it shows the next one. */
export const PredictCryptoUpDownMarketCard = memo(function PredictCryptoUpDownMarketCard(props: Props) {
  // This is true in every phase other than 'live', and it also switches on the lookup of the other
  // markets in the series.
  const isOver = useStretchPhase(props.stretch) !== 'live';
  const known = useSeriesMarkets({ seriesId: props.market.series[0]?.id, stretch: props.stretch, enabled: isOver });
  // A live market is preferred, then the nearest one. While the lookup has found neither, the card
  // keeps the market it was given, so it is not empty in between.
  const market = (isOver && (findLiveMarket(known) ?? findNearestMarket(known))) || props.market;
  // The stretch must belong to the chosen market, because the end time, the coin and the target
  // request come from it. The given stretch is the fallback if none can be derived.
  return <StretchCard {...props} market={market} stretch={getStretch(market) ?? props.stretch} />;
});

function StretchCard({ stretch, ...props }: Props) {
  const { market, isCarousel, cardPressDisabled, testID } = props;
  const tw = useTailwind();
  // Enlarged text needs full-width buttons in the carousel. Elsewhere the two stay side by side at
  // 48.5% each, which leaves a gap of 3%.
  const isStacked = useIsTextEnlarged() && isCarousel;
  const { open, press } = useMarketCard(props);
  const title = market.series[0]?.title || market.title;
  const [outcome] = market.outcomes;
  // A market without outcomes gives an empty list, so the card is shown without buttons.
  const tokens = outcome?.tokens.slice(0, 2) ?? [];
  const { getPrice } = useLiveMarketPrices(tokens.map(({ id }) => id));
  return (
    <CardFrame
      label={`${title}, ${strings('predict.up_down.until', { time: formatTime(stretch.endMs) })}`}
      isCarousel={isCarousel}
      isDisabled={cardPressDisabled}
      onPress={open}
      footer={formatTraded(market.volume)}
      testID={testID}
      head={<LiveHead market={market} stretch={stretch} title={title} testID={testID} />}
    >
      <View style={tw(isStacked ? 'gap-2' : 'flex-row justify-between')}>
        {tokens.map((token, index) => (
          <View key={token.id} style={{ width: isStacked ? '100%' : '48.5%' }}>
            <PriceButton
              label={token.title}
              price={outcome && takesBets(outcome) ? getPredictBuyPrice(token, getPrice(token.id)) : undefined}
              variant={index === 0 ? 'yes' : 'no'}
              onPress={() => outcome && press(outcome, token)}
              testID={testID && `${testID}-buy-${index}`}
            />
          </View>
        ))}
      </View>
    </CardFrame>
  );
}

/** The parts that change with the coin's price, so that the rest of the card does not render again. */
function LiveHead({
  market: { id, image, startTime = '', endDate = '' },
  stretch: { coin, variant, startMs, endMs },
  title,
  testID,
}: {
  market: PredictMarketRecord;
  stretch: Stretch;
  title: string;
  testID?: string;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const isEnlarged = useIsTextEnlarged();
  // The phase is worked out here again, so that the head can change between the time left and the
  // start time by itself.
  const isLive = useStretchPhase({ startMs, endMs }) === 'live';
  // The target is requested while the period is live. Until it is known, the glyph and the line
  // with the price to beat are left out.
  const { data: target } = useCryptoTargetPrice({
    eventId: id,
    symbol: coin,
    eventStartTime: startTime,
    variant,
    endDate,
    enabled: isLive,
  });
  // The target is placed in front of the ticks at the start of the period. If the ticks cover just
  // the last 20 seconds, the sparkline moves that older point to its left edge. Once they fill the
  // window, it drops the point.
  const ticks = useLatestTicks(coin);
  const price = ticks.at(-1)?.value;
  // Without any price of the last minute, the line starts at the price to beat.
  const points = useMemo(
    () => (target === undefined ? ticks : [{ time: startMs / 1000, value: target }, ...ticks]),
    [ticks, target, startMs],
  );
  // A price equal to the target counts as up, and so does any price while the target is unknown.
  // Without a price this is false, but then a skeleton takes the place of the figures.
  const isUp = price !== undefined && (target === undefined || price >= target);
  const color = String(colors[isUp ? 'success-default' : 'error-default']);
  // Built once and placed below in one of two spots: beside the title, or under it when the text
  // is enlarged and would not fit in the row.
  const figures = (
    <View style={tw(!isEnlarged && 'items-end')}>
      <View style={tw('min-h-6 flex-row items-center gap-1')}>
        {price === undefined ? (
          <Skeleton width={80} height={18} />
        ) : (
          <>
            {target === undefined ? null : <TargetDirectionGlyph direction={isUp ? 'up' : 'down'} color={color} />}
            <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} testID={testID && `${testID}-price`}>
              {formatCoinPrice(price)}
            </Text>
          </>
        )}
      </View>
      {target === undefined ? null : (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={testID && `${testID}-target`}>
          {strings('predict.up_down.to_beat', { price: formatCoinPrice(target) })}
        </Text>
      )}
    </View>
  );
  return (
    <>
      <View style={tw('flex-row items-center gap-3')}>
        <PredictPicture image={image} />
        <View style={tw('flex-1')}>
          <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={1}>
            {title}
          </Text>
          {isLive ? (
            <TimeLeft
              untilMs={endMs}
              write={(time) => strings('predict.card.time_left', { time })}
              testID={testID && `${testID}-time-left`}
            />
          ) : (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {formatTime(startMs)}
            </Text>
          )}
        </View>
        {isEnlarged ? null : figures}
      </View>
      {isEnlarged ? figures : null}
      <View style={{ height: SPARKLINE_HEIGHT }}>
        <Sparkline points={points} targetPrice={target} color={color} />
      </View>
    </>
  );
}

/** The coin's prices of the last minute, collected while the card is shown. */
function useLatestTicks(coin: string): readonly LivelinePoint[] {
  // The coin is stored with its ticks, so that prices of one coin are not drawn for another after
  // the card changes its market.
  const [known, setKnown] = useState({ coin, ticks: NONE });
  // While the screen is not focused no coin is passed, so the card asks for no prices in the
  // background.
  useLiveCryptoPrices(useIsFocused() ? coin : undefined, ({ price, timestamp }) =>
    setKnown((before) => {
      const point = { time: getLivePointTime(timestamp), value: price };
      // The first tick of a new coin starts from an empty list instead of joining the ticks of the
      // former coin.
      const earlier = before.coin === coin ? before.ticks : NONE;
      // A late price must not remove newer ones.
      const ticks = mergeLivelinePoints(earlier, point);
      // The window is counted back from the newest tick, not from the clock. With the newest at
      // second 1000, ticks from 940 on are kept, so the list stays bounded and a pause in the
      // prices does not empty it.
      const since = ticks.at(-1)!.time - SPARKLINE_WINDOW_SECS;
      return { coin, ticks: ticks.filter(({ time }) => time >= since) };
    }),
  );
  // Between a change of coin and its first tick, the state still holds the former coin, so nothing
  // is returned for the new one.
  return known.coin === coin ? known.ticks : NONE;
}

/**
 * One shared array, so that an empty result keeps its identity between renders and the memoized
 * points are not built again.
 */
const NONE: readonly LivelinePoint[] = [];
