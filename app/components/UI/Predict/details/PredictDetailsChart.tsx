import {
  FontWeight,
  ScaleRuler,
  SegmentedControl,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { formatPercentage, type PredictMarketRecord, PredictPriceHistoryInterval } from '@nembra/predict-controller';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Line, Path } from 'react-native-svg';
import { useComponentSize } from '~/component-library/hooks';
import { getScaleLabels } from '~/components/UI/TokenDetails';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { useChoiceColors } from '../parts/ChoiceRuler';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { CHART_TIMEFRAMES, type ChartSeries, useChartData } from './useChartData';

const HEIGHT = 180;
/** For the percents at the right edge. */
const MARGIN = 44;
const HALO = 8;
/** A label nearer to the end would be cut. */
const LAST_LABEL = 0.92;

/** How the chances have moved, and how much. */
export function PredictDetailsChart({ market }: { market: PredictMarketRecord }) {
  const tw = useTailwind();
  const [timeframe, setTimeframe] = useState<PredictPriceHistoryInterval>(PredictPriceHistoryInterval.ONE_MONTH);
  const { series, isLoading, isError, refetch } = useChartData(market, timeframe);
  const colors = useChoiceColors();
  return (
    <View style={tw('gap-3')} testID="predict-details-chart">
      {series.length === 1 ? <SingleLegend series={series[0]!} /> : null}
      {series.length > 1 ? <Legend series={series} colors={colors} /> : null}
      {series.length > 0 ? (
        <ChartArea series={series} colors={colors} />
      ) : isLoading ? (
        <Skeleton height={HEIGHT} />
      ) : isError ? (
        <PredictOfflineState onRetry={refetch} testID="predict-details-chart-error" />
      ) : (
        <View style={[tw('items-center justify-center'), { height: HEIGHT }]}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('predict.chart.nothing')}
          </Text>
        </View>
      )}
      <SegmentedControl
        options={CHART_TIMEFRAMES.map((value) => ({ value, label: strings(`predict.chart.${value}`) }))}
        value={timeframe}
        onChange={setTimeframe}
        accessibilityLabel={strings('predict.chart.range')}
        testID="predict-details-chart-timeframes"
      />
    </View>
  );
}

/** The chance, as the figure that the screen is about. */
function SingleLegend({ series: { label, points } }: { series: ChartSeries }) {
  const tw = useTailwind();
  const now = points.at(-1)!.value;
  const change = Math.round(now - points[0]!.value);
  return (
    <View style={tw('flex-row flex-wrap items-baseline justify-between gap-x-3')}>
      <View style={tw('flex-row items-baseline gap-2')}>
        <Text variant={TextVariant.DisplayMd}>{formatPercentage(now, { truncate: true })}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('predict.chart.chance_of', { outcome: label })}
        </Text>
      </View>
      {change === 0 ? null : (
        <Text variant={TextVariant.BodySm} color={change > 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault}>
          {strings('predict.chart.points', { change: `${change > 0 ? '+' : ''}${change}` })}
        </Text>
      )}
    </View>
  );
}

function Legend({ series, colors }: { series: readonly ChartSeries[]; colors: readonly string[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row flex-wrap gap-x-5 gap-y-1')}>
      {series.map(({ id, label, points }, index) => (
        <View key={id} accessible style={tw('flex-row items-center gap-2')}>
          <View style={[tw('h-3 w-0.5 rounded-full'), { backgroundColor: colors[index] }]} />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {label}
          </Text>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {formatPercentage(points.at(-1)!.value, { truncate: true })}
          </Text>
        </View>
      ))}
    </View>
  );
}

function ChartArea({ series, colors }: { series: readonly ChartSeries[]; colors: readonly string[] }) {
  const tw = useTailwind();
  const { 'tick-default': gridColor } = useThemeColors();
  const { size, onLayout } = useComponentSize();
  const width = Math.max(0, (size?.width ?? 0) - MARGIN);
  const { lines, grid, fromMs, toMs } = useMemo(() => layOut(series, width), [series, width]);
  const labels = useMemo(
    () => getScaleLabels({ fromMs, toMs }, getLocaleLanguageCode()).filter(({ at }) => at < LAST_LABEL),
    [fromMs, toMs],
  );
  const summary = series.map(({ label, points }) =>
    strings('predict.chart.summary', { outcome: label, value: formatPercentage(points.at(-1)!.value) }),
  );
  return (
    <View accessible accessibilityRole="image" accessibilityLabel={summary.join(', ')} onLayout={onLayout}>
      <View style={{ height: HEIGHT }}>
        {width > 0 ? (
          <Svg width={width + HALO} height={HEIGHT} fill="none" strokeLinecap="round" strokeLinejoin="round">
            {grid.map(({ percent, y }) => (
              <Line
                key={percent}
                x1={0}
                x2={width}
                y1={y}
                y2={y}
                stroke={gridColor}
                strokeWidth={2}
                strokeDasharray="0.01 7"
              />
            ))}
            {lines.map(({ id, path }, index) => (
              <Path key={id} d={path} stroke={colors[index]} strokeWidth={2} />
            ))}
            {lines.map(({ id, end }, index) => (
              <Circle key={id} cx={end.x} cy={end.y} r={4} fill={colors[index]} />
            ))}
          </Svg>
        ) : null}
        {grid.map(({ percent, y }) => (
          <Text
            key={percent}
            variant={TextVariant.BodyXs}
            color={TextColor.TextAlternative}
            maxFontSizeMultiplier={1.2}
            style={[tw('absolute right-0'), { top: y - 9 }]}
          >
            {`${percent}%`}
          </Text>
        ))}
      </View>
      <View style={{ marginRight: MARGIN }}>
        <ScaleRuler labels={labels} />
      </View>
    </View>
  );
}

const STEPS = [1, 2, 5, 10, 20, 25, 50];
const MOST_GRID_LINES = 5;
const PADDING = 12;

/** Fits the lines into the area, between round percents. */
function layOut(series: readonly ChartSeries[], width: number) {
  const points = series.flatMap((one) => one.points);
  const values = points.map(({ value }) => value);
  const times = points.map(({ timestamp }) => timestamp);
  const [fromMs, toMs] = [Math.min(...times), Math.max(...times)];
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const step = STEPS.find((one) => (most - least) / one <= MOST_GRID_LINES - 2) ?? 50;
  const bottom = Math.max(0, Math.floor(least / step) * step);
  const top = Math.min(100, Math.max(bottom + step, Math.ceil(most / step) * step));
  const toY = (value: number) => PADDING + ((top - value) / (top - bottom)) * (HEIGHT - 2 * PADDING);
  const toX = (time: number) => ((time - fromMs) / (toMs - fromMs || 1)) * width;
  const lines = series.map(({ id, points: own }) => {
    const places = own.map(({ timestamp, value }) => ({ x: toX(timestamp), y: toY(value) }));
    return {
      id,
      end: places.at(-1)!,
      path: `M${places.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`,
    };
  });
  const count = Math.round((top - bottom) / step);
  const grid = Array.from({ length: count + 1 }, (_, index) => {
    const percent = bottom + index * step;
    return { percent, y: toY(percent) };
  });
  return { lines, grid, fromMs, toMs };
}
