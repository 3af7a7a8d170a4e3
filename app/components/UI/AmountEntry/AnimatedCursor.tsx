import { useTheme } from '@nembra/design-system';
import { useEffect } from 'react';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

const HOLD_MS = 800;

// Jumps to the end of each step, so that the cursor blinks instead of fading.
function jump(): number {
  'worklet';
  return 1;
}

/** The cursor after the amount. */
export function AnimatedCursor() {
  const { colors } = useTheme();
  const isStill = useReducedMotion();
  const opacity = useSharedValue(0.6);

  useEffect(() => {
    if (isStill) return;
    const step = { duration: HOLD_MS, easing: jump };
    opacity.value = withRepeat(withSequence(withTiming(0, step), withTiming(1, step)), -1);
    return () => cancelAnimation(opacity);
  }, [isStill, opacity]);

  const blink = useAnimatedStyle(() => ({ opacity: opacity.value }), [opacity]);
  return (
    <Animated.View
      style={[{ width: 1, height: 40, marginHorizontal: 5, backgroundColor: colors.primary.default }, blink]}
    />
  );
}
