import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { POLLING_CYCLES, POLLING_INTERVAL } from '../config';

type Cycles = { left: number; expiresAt: number };

/**
 * Updates the quotes a limited number of times. After that they expire, or they would be requested for ever while the
 * user is away.
 */
export function useQuoteCycles(query: () => Promise<void>) {
  const [{ left, expiresAt }, setCycles] = useState<Cycles>(() => ({
    left: POLLING_CYCLES - 1,
    expiresAt: Date.now() + POLLING_INTERVAL,
  }));
  const [isOver, setOver] = useState(false);

  const start = useCallback(
    (cyclesLeft = POLLING_CYCLES - 1) => {
      setOver(false);
      setCycles({ left: cyclesLeft, expiresAt: Date.now() + POLLING_INTERVAL });
      void query();
    },
    [query],
  );
  const endCycle = useEffectEvent(() => {
    if (left > 0) start(left - 1);
    else setOver(true);
  });
  useEffect(() => {
    const timer = setTimeout(endCycle, Math.max(0, expiresAt - Date.now()));
    return () => clearTimeout(timer);
  }, [expiresAt]);

  return { cyclesLeft: left, expiresAt, isOver, start };
}
