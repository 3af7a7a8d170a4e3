import { focusManager } from '@tanstack/query-core';
import { useEffect, useEffectEvent } from 'react';

/**
 * Calls the latest callback every `delay` milliseconds, if `delay` is positive, and with `immediate` also at once. It
 * pauses while the user cannot see the wallet, and makes up for missed calls with a single one on return.
 */
export function useInterval(
  callback: () => void,
  { delay, immediate = false }: { delay?: number; immediate?: boolean } = {},
): void {
  const call = useEffectEvent(callback);
  useEffect(() => {
    if (!delay || delay < 0) return;
    let isDue = false;
    const callIfSeen = () => {
      isDue = !focusManager.isFocused();
      if (!isDue) call();
    };
    if (immediate) call();
    const timer = setInterval(callIfSeen, delay);
    const unsubscribe = focusManager.subscribe(() => isDue && callIfSeen());
    return () => {
      clearInterval(timer);
      unsubscribe();
    };
  }, [delay, immediate]);
}
