import { useEffect, useState } from 'react';

/** Long enough to ignore a tap that was meant for what was there before. */
export const HOLD_MS = 1_000;

/** True for the first moment of a request, and for a second after each change of `shows`. */
export function useHold(firstMs = HOLD_MS, shows = ''): boolean {
  const [hold, setHold] = useState({ shows, ms: firstMs });
  const [ended, setEnded] = useState<typeof hold>();
  if (hold.shows !== shows) setHold({ shows, ms: HOLD_MS });
  useEffect(() => {
    const timer = setTimeout(() => setEnded(hold), hold.ms);
    return () => clearTimeout(timer);
  }, [hold]);
  return ended !== hold;
}
