import { useEffect } from 'react';
import type { ViewProps } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

export type FadeInViewProps = ViewProps & {
  /** Milliseconds. */
  fadeDuration?: number;
};

/** Fades in when it is first shown. */
export function FadeInView({ fadeDuration = 200, style, ...props }: FadeInViewProps) {
  const opacity = useSharedValue(0);
  useEffect(() => {
    opacity.value = 0;
    opacity.value = withTiming(1, { duration: fadeDuration });
  }, [opacity, fadeDuration]);
  const faded = useAnimatedStyle(() => ({ opacity: opacity.value }), []);
  return <Animated.View {...props} style={[style, faded]} />;
}
