/*
 * Draws a line chart of the newest part of a series and lets a touch pick one point. The chosen
 * timespan and the measured width go through layOut, which returns the coordinates and the path.
 * The touch position then selects a point, whose value and date replace the heading. Until
 * onLayout has reported a width, the chart area stays empty but keeps its height.
 */
import {
  SegmentedControl,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Svg, { Circle, Line } from 'react-native-svg';
import { useComponentSize } from '~/component-library/hooks';
import { strings } from '~/locales/i18n';
import {
  type ChartButton,
  calculateSegmentCenters,
  calculateSnapThreshold,
  DEFAULT_GRAPH_OPTIONS,
  findClosestPointIndex,
  formatChartDate,
  getChartSegmentWidth,
  getGraphInsetsByDataPointLength,
} from './geometry';
import { PlotLine } from './PlotLine';

/**
 * The timestamp is in milliseconds, since formatChartDate passes it to Date as it is.
 */
export type ChartPoint = { timestamp: number; value: number };

export type InteractiveTimespanChartProps = {
  /** Newest first. */
  points: readonly ChartPoint[];
  /**
   * Matters only while points is empty: true shows the placeholder, false shows nothing.
   */
  isLoading: boolean;
  /** Heading above the chart for the chosen number of days, while the user touches no point. */
  describeSpan(days: number): { title: string; subtitle: string };
  formatValue(value: number): string;
  timespanButtons?: readonly ChartButton[];
};

const HEIGHT = 112;

/** A chart of values over time, with buttons for the timespan. A touch shows the value of one day. */
export function InteractiveTimespanChart({
  points,
  isLoading,
  describeSpan,
  formatValue,
  timespanButtons = DEFAULT_GRAPH_OPTIONS.timespanButtons,
}: InteractiveTimespanChartProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { size, onLayout } = useComponentSize();
  const width = size?.width ?? 0;
  // Starts with the first button, which is 7 days by default. An empty button list gives 0, and
  // then no point is drawn.
  const [days, setDays] = useState(timespanButtons[0]?.value ?? 0);
  // -1 means no touch, and findClosestPointIndex answers it with -1.
  const [touchX, setTouchX] = useState(-1);

  // slice takes the newest entries and reverse puts the oldest on the left. reverse changes only
  // the copy made by slice, never the prop. The number of days is used as a number of points, so
  // the series needs one point per day. The memo spares a new layout for each move of the finger.
  const { shown, centers, segmentWidth, ys, path } = useMemo(
    () => layOut(points.slice(0, days).reverse(), width),
    [points, days, width],
  );
  // Built once, which works because the handlers use nothing but the state setter. runOnJS is
  // needed since that setter belongs to React.
  const gesture = useMemo(() => {
    const pan = () =>
      Gesture.Pan()
        .runOnJS(true)
        .onStart(({ x }) => setTouchX(x))
        .onUpdate(({ x }) => setTouchX(x))
        .onEnd(() => setTouchX(-1));
    // The first pan starts after 4 points sideways and gives up after 12 up or down, which leaves
    // vertical swipes to the page. The second starts after a hold of 120 ms, so a still finger can
    // pick a point too.
    return Gesture.Race(pan().activeOffsetX([-4, 4]).failOffsetY([-12, 12]), pan().activateAfterLongPress(120));
  }, []);

  if (points.length === 0) return isLoading ? <ChartPlaceholder buttons={timespanButtons} /> : null;
  // With 7 points on a width of 350 a segment is 50 wide and the threshold 25. A touch at 60 picks
  // the centre at 75, while one at -10 is 35 from the first centre and picks none. Above 10 points
  // the nearest one is taken at any distance.
  const threshold = calculateSnapThreshold(segmentWidth, shown.length);
  const marked = findClosestPointIndex(touchX, centers, threshold, shown.length);
  // Index -1 gives undefined, and the heading then falls back to describeSpan.
  const point = shown[marked];
  const { title, subtitle } = point
    ? { title: formatValue(point.value), subtitle: formatChartDate(point.timestamp) }
    : describeSpan(days);

  return (
    <View style={tw('gap-3')}>
      <View>
        <Text variant={TextVariant.HeadingLg} color={TextColor.SuccessDefault}>
          {title}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {subtitle}
        </Text>
      </View>
      <GestureDetector gesture={gesture} touchAction="pan-y">
        <View
          onLayout={onLayout}
          style={{ height: HEIGHT }}
          accessible
          accessibilityRole="image"
          accessibilityLabel={`${title}, ${subtitle}`}
          testID="interactive-chart"
        >
          {width > 0 ? (
            <Svg width={width} height={HEIGHT} pointerEvents="none">
              <PlotLine line={path} doesChartHaveData={shown.length > 0} />
              {point ? (
                <>
                  <Line
                    x1={centers[marked]}
                    x2={centers[marked]}
                    y1={0}
                    y2={HEIGHT}
                    stroke={colors['icon-alternative']}
                  />
                  <Circle cx={centers[marked]} cy={ys[marked]} r={4.5} fill={colors['success-default']} />
                </>
              ) : null}
            </Svg>
          ) : null}
        </View>
      </GestureDetector>
      <SegmentedControl
        options={timespanButtons.map(({ label, value }) => ({ value: String(value), label: strings(label) }))}
        value={String(days)}
        onChange={(value) => setDays(Number(value))}
      />
    </View>
  );
}

function ChartPlaceholder({ buttons }: { buttons: readonly ChartButton[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3')} testID="interactive-chart-skeleton">
      <Skeleton height={HEIGHT} />
      <View style={tw('flex-row justify-center gap-3')}>
        {buttons.map(({ value }) => (
          <Skeleton key={value} width={49} height={36} />
        ))}
      </View>
    </View>
  );
}

/**
 * Expects the points oldest first. It also runs without points: the width is then set to 0 rather
 * than divided by 0, and the infinite least and most are used by no value.
 */
function layOut(shown: readonly ChartPoint[], width: number) {
  const segmentWidth = shown.length > 0 ? getChartSegmentWidth(width, shown) : 0;
  const centers = calculateSegmentCenters(shown, segmentWidth);
  const { insetTop, insetBottom } = getGraphInsetsByDataPointLength(shown.length);
  const values = shown.map(({ value }) => value);
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const room = HEIGHT - insetTop - insetBottom;
  // y grows downwards, so the largest value sits at the top inset. With 7 points the insets are 20
  // and the room is 72: for values 10, 20 and 30 as least, middle and most, y is 92, 56 and 20.
  // Equal values would divide by 0, so they run through the middle instead.
  const ys = values.map(
    (value) => insetTop + (most > least ? (1 - (value - least) / (most - least)) * room : room / 2),
  );
  // Moves to the first point and draws lines to the rest, as in 'M25.0 92.0L75.0 56.0'.
  const path = centers.map((x, index) => `${index === 0 ? 'M' : 'L'}${x.toFixed(1)} ${ys[index]!.toFixed(1)}`).join('');
  return { shown, centers, segmentWidth, ys, path };
}
