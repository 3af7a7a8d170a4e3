import { memo, useEffect, useMemo } from 'react';
import { View } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { useThemeColors } from '../../theme/useThemeColors';
import { Graduations, type Tick } from '../Ruler/Graduations';

/** Lengths of the five graduations as parts of the longest. */
const BARS = [0.28, 0.625, 1, 0.625, 0.28].map((part, index) => ({ part, fromMiddle: index - 2 }));
const IDLE_BETWEEN = 7;
const BAR_WIDTH = 10;
const FALL_MS = 420;
const BETWEEN_MS = 50;

export type MarkRulerProps = {
  height?: number;
  /** The graduations come down one after the other, from the middle outward. */
  isAnimated?: boolean;
  onEnd?: () => void;
  testID?: string;
};

/** The mark as wide as the screen, on the ruler that it is a part of: for the first and the locked screen. */
export const MarkRuler = memo(function MarkRuler({ height = 320, isAnimated = false, onEnd, testID }: MarkRulerProps) {
  const colors = useThemeColors();
  const isStill = useReducedMotion() || !isAnimated;
  const fall = useSharedValue(isStill ? 1 : 0);

  useEffect(() => {
    if (isStill) {
      fall.value = 1;
      onEnd?.();
      return;
    }
    const duration = FALL_MS + 2 * BETWEEN_MS;
    fall.value = withDelay(60, withTiming(1, { duration, easing: Easing.linear }));
    const timer = setTimeout(() => onEnd?.(), duration + 60);
    return () => clearTimeout(timer);
  }, [isStill, fall, onEnd]);

  const idle = useMemo<Tick[]>(
    () =>
      Array.from({ length: (BARS.length - 1) * (IDLE_BETWEEN + 1) + 1 }, () => ({
        length: 14,
        color: colors['tick-default'] ?? '',
      })),
    [colors],
  );

  return (
    <View testID={testID} aria-hidden importantForAccessibility="no-hide-descendants" style={{ height }}>
      <View style={{ position: 'absolute', left: BAR_WIDTH / 2 - 1, right: BAR_WIDTH / 2 - 1 }}>
        <Graduations ticks={idle} height={14} />
      </View>
      <View style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
        {BARS.map(({ part, fromMiddle }) => (
          <Bar
            key={fromMiddle}
            length={part * height}
            color={colors['icon-default'] ?? ''}
            fall={fall}
            delay={(Math.abs(fromMiddle) * BETWEEN_MS) / (FALL_MS + 2 * BETWEEN_MS)}
          />
        ))}
      </View>
    </View>
  );
});

function Bar({
  length,
  color,
  fall,
  delay,
}: {
  length: number;
  color: string;
  fall: SharedValue<number>;
  delay: number;
}) {
  // It slides out from behind the edge, so that its round end keeps its shape.
  const style = useAnimatedStyle(() => {
    const own = Math.min(1, Math.max(0, (fall.value - delay) / (FALL_MS / (FALL_MS + 2 * BETWEEN_MS))));
    const eased = 1 - (1 - own) ** 3;
    return { transform: [{ translateY: (eased - 1) * (length + 1) }] };
  }, [length, delay]);
  return (
    <View
      style={{ width: BAR_WIDTH, height: length, overflow: 'hidden', borderTopLeftRadius: 5, borderTopRightRadius: 5 }}
    >
      <Animated.View style={[{ width: BAR_WIDTH, height: length, borderRadius: 5, backgroundColor: color }, style]} />
    </View>
  );
}
