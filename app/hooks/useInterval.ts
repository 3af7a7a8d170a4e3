import { useEffect, useEffectEvent } from 'react';

/** Calls the latest callback every `delay` milliseconds, if that is more than 0, and with `immediate` also at once. */
export function useInterval(
  callback: () => void,
  { delay, immediate = false }: { delay?: number; immediate?: boolean } = {},
): void {
  const call = useEffectEvent(callback);
  useEffect(() => {
    if (!delay || delay < 0) return;
    if (immediate) call();
    const timer = setInterval(() => call(), delay);
    return () => clearInterval(timer);
  }, [delay, immediate]);
}
