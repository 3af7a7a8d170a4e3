import { useReducedMotion } from '@nembra/design-system';
import { type ReactNode, useEffect } from 'react';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';

const DURATION_MS = 300;
const DISTANCE = 25;

/** A section that fades in after a delay. */
export function AnimatedSection({ children, delay = 0 }: { children: ReactNode; delay?: number }) {
  const isStill = useReducedMotion();
  const opacity = useSharedValue(0);
  const offset = useSharedValue(DISTANCE);
  useEffect(() => {
    const duration = isStill ? 0 : DURATION_MS;
    opacity.value = 0;
    offset.value = DISTANCE;
    opacity.value = withDelay(isStill ? 0 : delay, withTiming(1, { duration }));
    offset.value = withDelay(isStill ? 0 : delay, withTiming(0, { duration }));
    return () => {
      cancelAnimation(opacity);
      cancelAnimation(offset);
    };
  }, [delay, isStill, opacity, offset]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.value, transform: [{ translateY: offset.value }] }));
  return <Animated.View style={style}>{children}</Animated.View>;
}
