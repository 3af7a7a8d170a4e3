/*
 * Draws a price line with a shaded area below it and a dotted line at the target. Each new list of
 * points is reduced to what fits the window, and an effect copies it with its range into shared
 * values. From these the paths are rebuilt on the UI thread for each frame of an animation,
 * without rendering the component. The points and the time jump to their new state, while the
 * range and the height of the line's end glide there.
 */
import { useReducedMotion, useThemeColors } from '@nembra/design-system';
import { useEffect, useMemo, useRef } from 'react';
import Animated, {
  Easing,
  useAnimatedProps,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Line, Path } from 'react-native-svg';
import type { LivelinePoint } from '../livePoints';
import {
  buildSmoothAreaPath,
  buildSmoothLinePath,
  getSparklineDisplayPoints,
  getSparklineRange,
  getSparklineYWorklet,
  SPARKLINE_HEIGHT,
  SPARKLINE_WIDTH,
  SPARKLINE_WINDOW_SECS,
  type SparklineRange,
} from './sparkline';

const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedLine = Animated.createAnimatedComponent(Line);

/**
 * The range moves a little more slowly than the end of the line, which takes HEAD_MS.
 */
const RANGE_MS = 360;
const HEAD_MS = 260;
/** The range only shrinks when the line would use much less of it. */
const MOST_SLACK = 1.45;

type Props = {
  points: readonly LivelinePoint[];
  targetPrice: number | undefined;
  color: string;
  windowSecs?: number;
};

/** The last minute of a price, animated from one value to the next on the UI thread. */
export function Sparkline({ points, targetPrice, color, windowSecs = SPARKLINE_WINDOW_SECS }: Props) {
  const { 'icon-muted': targetColor } = useThemeColors();
  const isStill = useReducedMotion();
  // Memoized because the results are dependencies of the effect below. New objects on each render
  // would start its animations again.
  const displayed = useMemo(() => getSparklineDisplayPoints(points, windowSecs), [points, windowSecs]);
  const range = useMemo(() => getSparklineRange(displayed, targetPrice), [displayed, targetPrice]);
  const latest = displayed.at(-1);

  // The shared values begin with the current data, so the first frame is drawn in place and does
  // not glide in from zero.
  const animatedPoints = useSharedValue<readonly LivelinePoint[]>(displayed);
  const animatedNow = useSharedValue(latest?.time ?? 0);
  const animatedWindowSecs = useSharedValue(windowSecs);
  const animatedYMin = useSharedValue(range.yMin);
  const animatedYMax = useSharedValue(range.yMax);
  const animatedSmoothValue = useSharedValue(latest?.value ?? 0);
  // NaN stands for a missing target, so the shared value stays a number.
  const animatedTargetPrice = useSharedValue(targetPrice ?? Number.NaN);
  // The range that the animation is heading for, not the one visible at this moment. Comparing
  // with a half-finished animation would give changing answers.
  const shownRange = useRef<SparklineRange>(range);

  useEffect(() => {
    // With reduced motion the plain value is set, which makes the same change at once.
    const move = (value: number, duration: number) =>
      isStill ? value : withTiming(value, { duration, easing: Easing.out(Easing.cubic) });
    const last = displayed.at(-1);
    animatedPoints.set(displayed);
    animatedWindowSecs.set(windowSecs);
    // A range that still fits is kept, so that the chart does not rescale with every price.
    if (needsRange(shownRange.current, range)) {
      shownRange.current = range;
      animatedYMin.set(move(range.yMin, RANGE_MS));
      animatedYMax.set(move(range.yMax, RANGE_MS));
    }
    animatedTargetPrice.set(targetPrice ?? Number.NaN);
    // The end of the line glides from its former height to the new price. Without any point it
    // gets 0, which is not visible, because fewer than two points give an empty path.
    animatedSmoothValue.set(move(last?.value ?? 0, HEAD_MS));
    animatedNow.set(last?.time ?? 0);
  }, [
    displayed,
    range,
    targetPrice,
    windowSecs,
    isStill,
    animatedPoints,
    animatedNow,
    animatedWindowSecs,
    animatedYMin,
    animatedYMax,
    animatedSmoothValue,
    animatedTargetPrice,
  ]);

  // Runs again whenever one of the shared values it reads changes, which includes each step of the
  // range and of the end of the line.
  const linePath = useDerivedValue(() =>
    buildSmoothLinePath(
      animatedPoints.get(),
      animatedNow.get(),
      animatedWindowSecs.get(),
      animatedYMin.get(),
      animatedYMax.get(),
      animatedSmoothValue.get(),
    ),
  );
  const lineProps = useAnimatedProps(() => ({ d: linePath.get() }));
  // The area reuses the finished line path, so its upper edge matches the line in every frame.
  const areaProps = useAnimatedProps(() => ({
    d: buildSmoothAreaPath(animatedPoints.get(), animatedNow.get(), animatedWindowSecs.get(), linePath.get()),
  }));
  const targetProps = useAnimatedProps(() => {
    const price = animatedTargetPrice.get();
    // Hidden by opacity, because the line element stays mounted without a target.
    if (!Number.isFinite(price)) return { y1: 0, y2: 0, opacity: 0 };
    // Uses the animated limits, so the target line moves together with the price line while the
    // range changes.
    const y = getSparklineYWorklet(price, animatedYMin.get(), animatedYMax.get());
    return { y1: y, y2: y, opacity: 1 };
  });

  // The drawing is stretched to the width of its parent without keeping its proportions. The price
  // line has a non-scaling stroke, so that its thickness is not distorted.
  return (
    <Svg
      width="100%"
      height={SPARKLINE_HEIGHT}
      viewBox={`0 0 ${SPARKLINE_WIDTH} ${SPARKLINE_HEIGHT}`}
      preserveAspectRatio="none"
    >
      <AnimatedPath animatedProps={areaProps} fill={color} fillOpacity={0.1} />
      <AnimatedLine
        animatedProps={targetProps}
        x1={0}
        x2={SPARKLINE_WIDTH}
        stroke={targetColor}
        strokeWidth={1.5}
        strokeDasharray="0.01 5"
        strokeLinecap="round"
      />
      <AnimatedPath
        animatedProps={lineProps}
        stroke={color}
        strokeWidth={2}
        strokeLinecap="round"
        fill="none"
        vectorEffect="non-scaling-stroke"
      />
    </Svg>
  );
}

/** Whether the line leaves the current range, or has become much lower than it. */
export function needsRange(shown: SparklineRange, next: SparklineRange): boolean {
  // A price or target outside the range would be clamped to the edge, so growing cannot wait.
  if (next.yMin < shown.yMin || next.yMax > shown.yMax) return true;
  const height = next.yMax - next.yMin;
  // With a shown height of 10, a new height of 6 is replaced, since 1.45 * 6 = 8.7 is less than
  // 10. A new height of 8 gives 11.6, and the old range stays.
  return height > 0 && shown.yMax - shown.yMin > MOST_SLACK * height;
}
