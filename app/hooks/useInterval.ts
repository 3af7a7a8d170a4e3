import { focusManager } from '@tanstack/query-core';
import { useEffect, useEffectEvent } from 'react';

/**
 * Calls the latest callback every `delay` milliseconds, if that is more than 0, and with `immediate` also at once. It
 * rests while the user cannot see the wallet; what was left out then is made up for by one call when they are back.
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
