import { correctedNow } from '@nembra/controller-host';
import { useEffect, useReducer } from 'react';

const MINUTE_MS = 60_000;

/** Minutes until a moment, rounded up. Undefined once it has passed. */
export function useMinutesLeft(dateTime: string | undefined): number | undefined {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const leftMs = dateTime === undefined ? 0 : Date.parse(dateTime) - correctedNow();
  useEffect(() => {
    if (leftMs <= 0) return;
    const timer = setTimeout(redraw, (leftMs % MINUTE_MS) + 10);
    return () => clearTimeout(timer);
  });
  return leftMs > 0 ? Math.ceil(leftMs / MINUTE_MS) : undefined;
}
