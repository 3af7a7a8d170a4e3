import { useEffect, useState } from 'react';

/** Long enough for a tap that was meant for something else to fall on nothing. */
const HOLD_MS = 1_000;

/** True for the first second of a request that came by itself. */
export function useHold(isUnexpected: boolean): boolean {
  const [isHeld, setIsHeld] = useState(isUnexpected);
  useEffect(() => {
    const timer = setTimeout(() => setIsHeld(false), HOLD_MS);
    return () => clearTimeout(timer);
  }, []);
  return isHeld;
}
