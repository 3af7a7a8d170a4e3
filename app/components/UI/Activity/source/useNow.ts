import { useState } from 'react';
import { useInterval } from '~/hooks/useInterval';

/** The time, drawn again so often. */
export function useNow(intervalMs: number): number {
  const [, setTicks] = useState(0);
  useInterval(() => setTicks((ticks) => ticks + 1), { delay: intervalMs });
  return Date.now();
}
