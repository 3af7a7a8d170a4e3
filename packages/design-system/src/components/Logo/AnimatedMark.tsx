import { memo, useEffect } from 'react';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedProps,
  useReducedMotion,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { useThemeColors } from '../../theme/useThemeColors';

const AnimatedPath = Animated.createAnimatedComponent(Path);

/** Place and length of the five graduations on a field of 48, and when each of them starts. */
const BARS = [
  { x: 6, length: 9, start: 0.3 },
  { x: 15, length: 20, start: 0.15 },
  { x: 24, length: 32, start: 0 },
  { x: 33, length: 20, start: 0.15 },
  { x: 42, length: 9, start: 0.3 },
];
const OWN_SHARE = 0.7;

/** The mark, its graduations growing from the edge. */
export const AnimatedMark = memo(function AnimatedMark({ size, durationMs }: { size: number; durationMs: number }) {
  const ink = useThemeColors()['text-default'];
  const isStill = useReducedMotion();
  const growth = useSharedValue(isStill ? 1 : 0);

  useEffect(() => {
    growth.value = isStill ? 1 : withTiming(1, { duration: durationMs, easing: Easing.linear });
  }, [growth, isStill, durationMs]);

  return (
    <Svg width={size} height={size} viewBox="0 0 48 48" fill="none" aria-hidden>
      {BARS.map((bar) => (
        <Bar key={bar.x} {...bar} growth={growth} color={ink} />
      ))}
    </Svg>
  );
});

function Bar({
  x,
  length,
  start,
  growth,
  color,
}: (typeof BARS)[number] & { growth: SharedValue<number>; color: string | undefined }) {
  const animatedProps = useAnimatedProps(() => {
    const own = Math.min(1, Math.max(0, (growth.value - start) / OWN_SHARE));
    return { d: `M${x} 8v${Math.max(0.01, length * (1 - (1 - own) ** 3)).toFixed(2)}` };
  }, [x, length, start]);
  return <AnimatedPath animatedProps={animatedProps} stroke={color} strokeWidth={4.5} strokeLinecap="round" />;
}
