import { Skeleton, Text, TextColor, TextVariant, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { formatPrice, type PredictMarketRecord } from '@nembra/predict-controller';
import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { formatTime } from './formatTime';
import { DEFAULT_CHART_HEIGHT, LivelineChart } from './LivelineChart';
import type { LivelinePoint } from './livePoints';
import type { Stretch, StretchPhase } from './stretch';
import { TimeLeft } from './TimeSlotPicker';
import { useCryptoTargetPrice } from './useCryptoTargetPrice';
import { useCryptoUpDownChartData } from './useCryptoUpDownChartData';

type Props = { market: PredictMarketRecord; stretch: Stretch; phase: StretchPhase };

/** The coin's current price, the price to beat, and the chart. */
export function CryptoUpDownChartView({ market: { id, startTime = '', endDate = '' }, stretch, phase }: Props) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { coin, variant, startMs, endMs } = stretch;
  const targetPrice = useCryptoTargetPrice({
    eventId: id,
    symbol: coin,
    eventStartTime: startTime,
    variant,
    endDate,
    enabled: phase !== 'coming',
  });
  const target = targetPrice.data;
  const { chart, price, ...history } = useCryptoUpDownChartData({
    marketId: id,
    stretch,
    phase,
    dates: { eventStartTime: startTime, endDate },
    target,
    isWatched: useIsFocused(),
  });
  const [held, setHeld] = useState<LivelinePoint | null>(null);
  const shown = held?.value ?? price;
  const label = held
    ? strings('predict.up_down.price_at', { time: formatTime(held.time * 1000) })
    : phase === 'ended'
      ? strings('predict.up_down.final_price')
      : strings('predict.up_down.current_price');
  const summary = [
    shown !== undefined && `${label} ${formatCoinPrice(shown)}`,
    target !== undefined && `${strings('predict.up_down.price_to_beat')} ${formatCoinPrice(target)}`,
  ];
  return (
    <View style={tw('gap-3')} testID="predict-up-down-chart">
      <View style={tw('flex-row flex-wrap gap-x-6 gap-y-1')}>
        <Figure
          label={strings('predict.up_down.price_to_beat')}
          value={target}
          placeholder={
            phase === 'coming' ? strings('predict.up_down.set_at', { time: formatTime(startMs) }) : undefined
          }
          testID="predict-up-down-target"
        />
        {phase === 'coming' ? null : (
          <Figure label={label} value={shown} target={target} testID="predict-up-down-price" />
        )}
        {phase === 'live' ? (
          <View style={tw(!isEnlarged && 'grow items-end')}>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('predict.up_down.time_left')}
            </Text>
            <TimeLeft untilMs={endMs} isLarge testID="predict-up-down-time-left" />
          </View>
        ) : null}
      </View>
      {chart ? (
        <LivelineChart
          series={chart}
          onHover={setHeld}
          accessibilityLabel={summary.filter(Boolean).join(', ')}
          testID="predict-up-down-liveline"
        />
      ) : history.isError || targetPrice.isError ? (
        <PredictOfflineState
          onRetry={() => Promise.all([targetPrice, history].map(({ isError, refetch }) => isError && refetch()))}
          testID="predict-up-down-error"
        />
      ) : history.isLoading || phase === 'live' ? (
        <Skeleton height={DEFAULT_CHART_HEIGHT} />
      ) : (
        <View style={[tw('items-center justify-center'), { height: DEFAULT_CHART_HEIGHT }]}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('predict.up_down.no_prices')}
          </Text>
        </View>
      )}
    </View>
  );
}

export const formatCoinPrice = (price: number) =>
  formatPrice(price, { minimumDecimals: 2, maximumDecimals: price < 1 ? 5 : 2 });

type FigureProps = {
  label: string;
  value: number | undefined;
  /** Colours the price by whether it is above or below this one. */
  target?: number;
  placeholder?: string;
  testID: string;
};

function Figure({ label, value, target, placeholder, testID }: FigureProps) {
  const tw = useTailwind();
  const isUp = value !== undefined && target !== undefined && value >= target;
  const color = target === undefined ? TextColor.TextDefault : isUp ? TextColor.SuccessDefault : TextColor.ErrorDefault;
  return (
    <View accessible style={tw('max-w-full')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
      {value === undefined ? (
        placeholder ? (
          <Text variant={TextVariant.BodyMd} testID={testID}>
            {placeholder}
          </Text>
        ) : (
          <View style={tw('pt-1')}>
            <Skeleton width={96} height={20} />
          </View>
        )
      ) : (
        <Text variant={TextVariant.HeadingSm} color={color} testID={testID}>
          {`${target === undefined ? '' : isUp ? '▲ ' : '▼ '}${formatCoinPrice(value)}`}
        </Text>
      )}
    </View>
  );
}
