import { correctedNow } from '@nembra/controller-host';
import { useEffect, useReducer } from 'react';

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/**
 * Whether a moment has come; draws anew when it does. The programme's moments are told by its own time. What the phone has set
 * itself goes by its clock: pass `Date.now`.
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
