import { Animated, Easing, View } from 'react-native';
import { useTimedValue } from '../../motion/useTimedValue';
import { useThemeColors } from '../../theme/useThemeColors';

type FallingBarProps = {
  width: number;
  length: number;
  color: 'text-default' | 'icon-default';
  /** The visible length before the animation. */
  startLength: number;
  delayMs: number;
  durationMs: number;
};

const SLOWING = Easing.out(Easing.cubic);

/** One bar of the mark. It slides out from behind its edge, so that its round end keeps its shape. */
export function FallingBar({ width, length, color, startLength, delayMs, durationMs }: FallingBarProps) {
  const backgroundColor = useThemeColors()[color];
  const from = startLength < length ? 0 : 1;
  const fall = useTimedValue(1, { from, delayMs, durationMs, easing: SLOWING });
  const translateY = fall.interpolate({ inputRange: [0, 1], outputRange: [startLength - length, 0] });
  const shape = { width, height: length, borderRadius: width / 2 };
  return (
    <View style={[shape, { overflow: 'hidden' }]}>
      <Animated.View style={[shape, { backgroundColor, transform: [{ translateY }] }]} />
    </View>
  );
}
