import { useState } from 'react';
import { useInterval } from '~/hooks/useInterval';

/** The current time, updated at the given interval. */
export function useNow(intervalMs: number): number {
  const [, setTicks] = useState(0);
  useInterval(() => setTicks((ticks) => ticks + 1), { delay: intervalMs });
  return Date.now();
}
