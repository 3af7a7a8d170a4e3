import {
  FontWeight,
  ScaleRuler,
  SegmentedControl,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { formatPercentage } from '@nembra/predict-controller';
import { formatPercent } from '@nembra/primitives';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Svg, { Circle, Line, Path } from 'react-native-svg';
import { useComponentSize, useScrubGesture } from '~/component-library/hooks';
import { getScaleLabels } from '~/components/UI/TokenDetails';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { useChoiceColors } from '../parts/ChoiceRuler';
import { CHART_HEIGHT, type ChartSeries, findPointAt, layOutChart, placeLabels } from './layOutChart';

/** Space for the percentages at the right edge. */
const MARGIN = 44;
const HALO = 10;
/** The height of the time label under the finger. */
const TIME_HEIGHT = 18;
/** A label nearer to the right edge would be cut off. */
const LAST_LABEL = 0.92;

const colorOf = (series: readonly ChartSeries[], colors: readonly string[], index: number) =>
  series[index]?.color ?? colors[index % colors.length]!;

/** The history of chances, with one line for each outcome. Touching the chart shows the values at that time. */
export function ChanceChart({ series }: { series: readonly ChartSeries[] }) {
  const tw = useTailwind();
  const colors = useChoiceColors();
  const { size, onLayout } = useComponentSize();
  const width = Math.max(0, (size?.width ?? 0) - MARGIN);
  const layout = useMemo(() => layOutChart(series, width), [series, width]);
  const { grid, fromMs, toMs } = layout;
  const labels = useMemo(
    () => getScaleLabels({ fromMs, toMs }, getLocaleLanguageCode()).filter(({ at }) => at < LAST_LABEL),
    [fromMs, toMs],
  );
  const [heldX, setHeldX] = useState<number>();
  const gesture = useScrubGesture(useCallback((x) => setHeldX(x), []));
  const summary = series.map(({ label, points }) =>
    strings('predict.chart.summary', { outcome: label, value: formatPercentage(points.at(-1)!.value) }),
  );
  return (
    <View onLayout={onLayout}>
      <GestureDetector gesture={gesture} touchAction="pan-y">
        <View
          accessible
          accessibilityRole="image"
          accessibilityLabel={summary.join(', ')}
          style={{ height: CHART_HEIGHT }}
          testID="predict-chance-chart"
        >
          {width > 0 ? (
            <View pointerEvents="none" style={tw('absolute inset-0')}>
              <Svg width={width + HALO} height={CHART_HEIGHT} fill="none" strokeLinecap="round" strokeLinejoin="round">
                <DetailsChartGrid grid={grid} width={width} />
                {layout.lines.map((line, index) => (
                  <DetailsChartArea key={line.id} line={line} color={colorOf(series, colors, index)} />
                ))}
              </Svg>
              <GridLabels grid={grid} />
              {heldX === undefined ? null : (
                <DetailsChartTooltip
                  series={series}
                  colors={colors}
                  layout={layout}
                  width={width}
                  x={Math.min(width, Math.max(0, heldX))}
                />
              )}
            </View>
          ) : null}
        </View>
      </GestureDetector>
      <View style={{ marginRight: MARGIN }}>
        <ScaleRuler labels={labels} />
      </View>
    </View>
  );
}

type Layout = ReturnType<typeof layOutChart>;

function DetailsChartGrid({ grid, width }: { grid: Layout['grid']; width: number }) {
  const { 'tick-default': color } = useThemeColors();
  return grid.map(({ percent, y }) => (
    <Line key={percent} x1={0} x2={width} y1={y} y2={y} stroke={color} strokeWidth={2} strokeDasharray="0.01 7" />
  ));
}

function GridLabels({ grid }: { grid: Layout['grid'] }) {
  const tw = useTailwind();
  return grid.map(({ percent, y }) => (
    <Text
      key={percent}
      variant={TextVariant.BodyXs}
      color={TextColor.TextAlternative}
      maxFontSizeMultiplier={1.2}
      style={[tw('absolute right-0'), { top: y - 9 }]}
    >
      {formatPercent(percent)}
    </Text>
  ));
}

/** A line with the area below it and its last point. */
function DetailsChartArea({ line: { path, area, end }, color }: { line: Layout['lines'][number]; color: string }) {
  return (
    <>
      <Path d={area} fill={color} opacity={0.07} />
      <Path d={path} stroke={color} strokeWidth={2} />
      <Circle cx={end.x} cy={end.y} r={HALO} fill={color} opacity={0.18} />
      <Circle cx={end.x} cy={end.y} r={4.5} fill={color} />
    </>
  );
}

/** The value of each line at the touched time. */
function DetailsChartTooltip({
  series,
  colors,
  layout: { fromMs, toMs, toY },
  width,
  x,
}: {
  series: readonly ChartSeries[];
  colors: readonly string[];
  layout: Layout;
  width: number;
  x: number;
}) {
  const tw = useTailwind();
  const time = fromMs + (x / width) * (toMs - fromMs);
  const labels = placeLabels(
    series.map(({ id, label, points }, index) => {
      const point = findPointAt(points, time);
      return {
        id,
        text: point ? `${label} ${formatPercentage(point.value, { truncate: true })}` : '',
        y: point ? toY(point.value) : 0,
        color: colorOf(series, colors, index),
      };
    }),
    CHART_HEIGHT - TIME_HEIGHT,
  );
  const isLeft = x < width / 2;
  const beside = isLeft ? { left: x + 10 } : { right: MARGIN + width - x + 10 };
  return (
    <View style={tw('absolute inset-0')} testID="predict-chart-tooltip">
      <View style={[tw('absolute bottom-0 top-0 w-px bg-icon-alternative'), { left: x }]} />
      <Text
        variant={TextVariant.BodyXs}
        color={TextColor.TextAlternative}
        style={[tw('absolute rounded bg-default px-1'), beside, { bottom: 0 }]}
      >
        {getIntlDateTimeFormatter(getLocaleLanguageCode(), {
          month: 'short',
          day: 'numeric',
          hour: 'numeric',
          minute: '2-digit',
        }).format(time)}
      </Text>
      {labels.map(({ id, text, adjustedY, y, color }) => (
        <View key={id} style={tw('absolute inset-0')}>
          <View style={[tw('absolute h-2 w-2 rounded-full'), { backgroundColor: color, left: x - 4, top: y - 4 }]} />
          <Text
            variant={TextVariant.BodyXs}
            fontWeight={FontWeight.Medium}
            style={[tw('absolute rounded bg-default px-1'), beside, { top: adjustedY }]}
          >
            {text}
          </Text>
        </View>
      ))}
    </View>
  );
}

/** The name and the latest value of each line. */
export function DetailsChartLegend({ series }: { series: readonly ChartSeries[] }) {
  const tw = useTailwind();
  const colors = useChoiceColors();
  return (
    <View style={tw('flex-row flex-wrap gap-x-5 gap-y-1')}>
      {series.map(({ id, label, points }, index) => (
        <View key={id} accessible style={tw('flex-row items-center gap-2')} testID={`predict-chart-legend-${id}`}>
          <View style={[tw('h-3 w-0.5 rounded-full'), { backgroundColor: colorOf(series, colors, index) }]} />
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

/** Selects the time range of a chart. */
export function TimeframeChips<Timeframe extends string>({
  timeframes,
  labels,
  value,
  onChange,
  testID,
}: {
  timeframes: readonly Timeframe[];
  labels: (timeframe: Timeframe) => string;
  value: Timeframe;
  onChange: (timeframe: Timeframe) => void;
  testID: string;
}) {
  return (
    <SegmentedControl
      options={timeframes.map((timeframe) => ({ value: timeframe, label: labels(timeframe) }))}
      value={value}
      onChange={onChange}
      accessibilityLabel={strings('predict.chart.range')}
      testID={testID}
    />
  );
}
