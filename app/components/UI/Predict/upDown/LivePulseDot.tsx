/*
 * Draws a solid dot with a ring that grows and fades behind it, over and over. Two shared values
 * hold the scale and opacity of the ring. One effect starts and cancels their animations, and the
 * animated style reads them without rendering the component again.
 */
import { useReducedMotion, useTailwind } from '@nembra/design-system';
import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

export const PULSE_DURATION_MS = 1500;
export const PULSE_DOT_SIZE = 8;
export const PULSE_RING_SIZE = 16;

/** A pulsing dot that marks live content. */
export function LivePulseDot() {
  const tw = useTailwind();
  const isStill = useReducedMotion();
  const ringScale = useSharedValue(0.5);
  // The ring starts fully transparent, so with reduced motion from the start just the solid dot is
  // visible.
  const ringOpacity = useSharedValue(0);
  useEffect(() => {
    if (isStill) return;
    const pulse = { duration: PULSE_DURATION_MS, easing: Easing.out(Easing.cubic) };
    // Each repeat begins again from the value held when the animation started, so both values are
    // reset first. The ring then grows from 8 to 16 points while its opacity falls from 0.5 to 0.
    ringScale.set(0.5);
    ringOpacity.set(0.5);
    ringScale.set(withRepeat(withTiming(1, pulse), -1));
    ringOpacity.set(withRepeat(withTiming(0, pulse), -1));
    return () => {
      cancelAnimation(ringScale);
      cancelAnimation(ringOpacity);
    };
  }, [isStill, ringScale, ringOpacity]);
  const ring = useAnimatedStyle(() => ({
    opacity: ringOpacity.get(),
    transform: [{ scale: ringScale.get() }],
  }));
  return (
    <View style={[tw('items-center justify-center'), { width: PULSE_RING_SIZE, height: PULSE_RING_SIZE }]}>
      <Animated.View
        style={[
          tw('absolute rounded-full bg-primary-default'),
          { width: PULSE_RING_SIZE, height: PULSE_RING_SIZE },
          ring,
        ]}
      />
      <View style={[tw('rounded-full bg-primary-default'), { width: PULSE_DOT_SIZE, height: PULSE_DOT_SIZE }]} />
    </View>
  );
}
