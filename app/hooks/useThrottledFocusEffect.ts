import { isYoungerThan } from '@nembra/controller-host';
import { useFocusEffect } from '@react-navigation/native';
import { type EffectCallback, useCallback, useRef } from 'react';

/** Runs an effect when the screen gets the focus, but at most once per interval. */
export function useThrottledFocusEffect(effect: EffectCallback, intervalMs: number): void {
  const lastRun = useRef<number>(undefined);
  const latest = useRef(effect);
  latest.current = effect;
  useFocusEffect(
    useCallback(() => {
      const now = Date.now();
      const isEarly = lastRun.current !== undefined && isYoungerThan(intervalMs, lastRun.current, now);
      if (isEarly) return undefined;
      lastRun.current = now;
      return latest.current() ?? undefined;
    }, [intervalMs]),
  );
}
