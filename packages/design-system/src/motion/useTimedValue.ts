import { useEffect, useState } from 'react';
import { Animated, Easing, type EasingFunction } from 'react-native';
import { NATIVE_DRIVER } from './nativeDriver';
import { useReducedMotion } from './useReducedMotion';

export type Timing = {
  durationMs: number;
  /** The initial value; by default it is `aim`. */
  from?: number;
  delayMs?: number;
  /** Must be the same function on every render. */
  easing?: EasingFunction;
};

const EVEN = Easing.inOut(Easing.quad);

/** A value for React Native's `Animated` that moves to `aim` whenever `aim` changes. With reduced motion it jumps. */
export function useTimedValue(aim: number, { durationMs, from = aim, delayMs = 0, easing = EVEN }: Timing) {
  const isStill = useReducedMotion();
  const [motion] = useState(() => {
    const start = isStill ? aim : from;
    return { value: new Animated.Value(start), restsAt: start as number | undefined };
  });

  useEffect(() => {
    if (motion.restsAt === aim) return;
    motion.restsAt = undefined;
    if (isStill) return motion.value.setValue(aim);
    // The delay is part of the easing: `Animated`'s own delay is a timer, which stops while JavaScript is busy.
    const duration = delayMs + durationMs;
    const delayed = (time: number) => easing(Math.max(0, (time * duration - delayMs) / durationMs));
    const timing = Animated.timing(motion.value, { toValue: aim, duration, easing: delayed, ...NATIVE_DRIVER });
    timing.start();
    return timing.stop;
  }, [motion, aim, isStill, durationMs, delayMs, easing]);

  return motion.value;
}
