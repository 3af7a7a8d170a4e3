import { correctedNow } from '@nembra/controller-host';
import { useEffect, useReducer } from 'react';

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/**
 * Whether a moment has passed; renders again when it does. Times from the programme are compared with its clock. For
 * times set by the phone, pass `Date.now`.
 */
export function useIsOver(at: number | undefined, now: () => number = correctedNow): boolean {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const isOver = at !== undefined && at <= now();
  useEffect(() => {
    if (at === undefined || isOver) return;
    const timer = setTimeout(redraw, Math.min(at - now() + 10, LONGEST_TIMER_MS));
    return () => clearTimeout(timer);
  });
  return isOver;
}
