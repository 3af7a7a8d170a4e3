import { ScaleRuler, Text, TextColor, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import { useCallback, useMemo } from 'react';
import { View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Svg, { Circle, Line, Path } from 'react-native-svg';
import { useComponentSize, useScrubGesture } from '~/component-library/hooks';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';
import { formatTokenPrice } from './formatTokenPrice';
import { getScaleLabels } from './getScaleLabels';
import { findIndexAtPosition, type PricePoint } from './pricePoints';

export type PriceChartProps = {
  /** At least two points, oldest first. */
  prices: readonly PricePoint[];
  currency: string;
  /** -1 while the chart is not touched. */
  activeIndex: number;
  onActiveIndexChange: (index: number) => void;
  /** Dots on the line. */
  marks?: readonly { index: number; color: string }[];
};

/** Space above the highest point and below the lowest, for their price labels. */
const LABEL_ROOM = 28;
/** The chart extends this far into the margins, so that a dot at either end is not cut. */
const HALO = 10;
/** The chart's height covers at least this fraction of the price: smaller moves look flat. */
const LEAST_RANGE = 0.004;

/** A line chart of prices over time, with a time scale and a cursor at the touched point. It fills its parent. */
export function PriceChart({ prices, currency, activeIndex, onActiveIndexChange, marks = [] }: PriceChartProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { size, onLayout } = useComponentSize();
  const { width = 0, height = 0 } = size ?? {};
  const language = getLocaleLanguageCode();
  const { places, path, high, low } = useMemo(() => layOut(prices, width, height), [prices, width, height]);
  const labels = useMemo(
    () => getScaleLabels({ fromMs: prices[0]![0], toMs: prices.at(-1)![0] }, language),
    [prices, language],
  );

  const gesture = useScrubGesture(
    useCallback(
      (x: number | undefined) => onActiveIndexChange(x === undefined ? -1 : findIndexAtPosition(prices, x, width)),
      [prices, width, onActiveIndexChange],
    ),
  );

  const accent = colors['primary-default'];
  const start = places[0]!;
  const cursor = places[activeIndex];
  const dot = cursor ?? places.at(-1)!;
  const extremes = { high: formatTokenPrice(high.price, currency), low: formatTokenPrice(low.price, currency) };

  return (
    <View style={tw('flex-1 gap-1')}>
      <GestureDetector gesture={gesture} touchAction="pan-y">
        <View
          style={tw('flex-1')}
          onLayout={onLayout}
          accessible
          accessibilityRole="image"
          accessibilityLabel={strings('asset_overview.chart_summary', extremes)}
          testID={ids.CHART}
        >
          {width > 0 ? (
            <View pointerEvents="none" style={tw('absolute inset-0')}>
              <Svg
                width={width + 2 * HALO}
                height={height}
                viewBox={`${-HALO} 0 ${width + 2 * HALO} ${height}`}
                style={{ position: 'absolute', left: -HALO }}
                fill="none"
                strokeLinecap="round"
                strokeLinejoin="round"
              >
                <Line
                  x1={0}
                  x2={width}
                  y1={start.y}
                  y2={start.y}
                  stroke={colors['tick-default']}
                  strokeWidth={2}
                  strokeDasharray="0.01 7"
                />
                <Path d={path} stroke={accent} strokeWidth={2} />
                {marks.map(({ index, color }, order) => (
                  <Circle
                    // biome-ignore lint/suspicious/noArrayIndexKey: several marks can be at one point.
                    key={order}
                    cx={places[index]?.x}
                    cy={places[index]?.y}
                    r={4.5}
                    fill={color}
                    stroke={colors['background-default']}
                    strokeWidth={2}
                  />
                ))}
                {cursor ? (
                  <Line
                    x1={cursor.x}
                    x2={cursor.x}
                    y1={0}
                    y2={height}
                    stroke={colors['icon-alternative']}
                    testID={ids.CHART_CURSOR}
                  />
                ) : null}
                <Circle cx={dot.x} cy={dot.y} r={HALO} fill={accent} opacity={0.18} />
                {cursor ? (
                  <Circle
                    cx={dot.x}
                    cy={dot.y}
                    r={4.5}
                    fill={colors['primary-inverse']}
                    stroke={accent}
                    strokeWidth={2}
                  />
                ) : (
                  <Circle cx={dot.x} cy={dot.y} r={4.5} fill={accent} />
                )}
              </Svg>
              <ExtremeLabel text={extremes.high} x={high.x} top={high.y - LABEL_ROOM} width={width} />
              {low.price < high.price ? (
                <ExtremeLabel text={extremes.low} x={low.x} top={low.y + HALO} width={width} />
              ) : null}
            </View>
          ) : null}
        </View>
      </GestureDetector>
      <ScaleRuler labels={labels} />
    </View>
  );
}

/** Centred on its point, but kept within the chart's edges. */
function ExtremeLabel({ text, x, top, width }: { text: string; x: number; top: number; width: number }) {
  const room = Math.min(x, width - x);
  const place =
    room < text.length * 5
      ? ({ left: 0, width, textAlign: x < width / 2 ? 'left' : 'right' } as const)
      : ({ left: x - room, width: 2 * room, textAlign: 'center' } as const);
  return (
    <Text
      variant={TextVariant.BodyXs}
      color={TextColor.TextAlternative}
      maxFontSizeMultiplier={1.2}
      style={{ position: 'absolute', top, ...place }}
    >
      {text}
    </Text>
  );
}

function layOut(prices: readonly PricePoint[], width: number, height: number) {
  const values = prices.map(([, price]) => price);
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const range = Math.max(most - least, most * LEAST_RANGE) || 1;
  const [fromMs, toMs] = [prices[0]![0], prices.at(-1)![0]];
  const places = prices.map(([time, price]) => ({
    price,
    x: ((time - fromMs) / (toMs - fromMs)) * width,
    y: height / 2 - ((price - (least + most) / 2) / range) * (height - 2 * LABEL_ROOM),
  }));
  const path = `M${places.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`;
  return { places, path, high: places[values.indexOf(most)]!, low: places[values.indexOf(least)]! };
}
