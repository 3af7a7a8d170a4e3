/*
 * Loops an opacity between 0 and 1, 800 ms each way, until it is disabled or unmounted.
 */
import { useReducedMotion } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { hasTestOverrides } from '~/util/environment';

const HALF_ROUND_MS = 800;
const RESTING_OPACITY = 0.6;

/** The opacity of a blinking text cursor, for React Native's `Animated`. */
export function useBlinkingCursor(enabled = true): Animated.Value {
  // The lazy initializer creates the value once, so every render animates the same object.
  const [opacity] = useState(() => new Animated.Value(RESTING_OPACITY));
  // The hook call stands first so that `&&` cannot skip it, as hooks must run on every render.
  const isBlinking = !useReducedMotion() && enabled && !hasTestOverrides;
  useEffect(() => {
    if (!isBlinking) return;
    const fade = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration: HALF_ROUND_MS,
        easing: Easing.bounce,
        useNativeDriver: process.env.EXPO_OS !== 'web',
      });
    const loop = Animated.loop(Animated.sequence([fade(0), fade(1)]));
    loop.start();
    return () => loop.stop();
  }, [opacity, isBlinking]);
  return opacity;
}
