import { useEffect, useState } from 'react';
import { Animated, type EasingFunction } from 'react-native';
import { NATIVE_DRIVER } from './nativeDriver';
import { useReducedMotion } from './useReducedMotion';

/** `easing` returns the value for each part of a round. It must be the same function on every render. */
export type Loop = { roundMs: number; easing: EasingFunction; isPlaying?: boolean };

/** A value for React Native's `Animated` that runs from 0 to 1 repeatedly. With reduced motion it stays 0. */
export function useLoop({ roundMs, easing, isPlaying = true }: Loop): Animated.Value {
  const isStill = useReducedMotion() || !isPlaying;
  const [value] = useState(() => new Animated.Value(0));

  useEffect(() => {
    if (isStill) return;
    const loop = Animated.loop(Animated.timing(value, { toValue: 1, duration: roundMs, easing, ...NATIVE_DRIVER }));
    loop.start();
    return () => value.setValue(0);
  }, [value, isStill, roundMs, easing]);

  return value;
}
