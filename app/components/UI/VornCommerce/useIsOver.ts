import { useEffect, useReducer } from 'react';

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/** Whether a moment has come; draws anew when it does. */
export function useIsOver(at: number | undefined): boolean {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const isOver = at !== undefined && at <= Date.now();
  useEffect(() => {
    if (at === undefined || isOver) return;
    const timer = setTimeout(redraw, Math.min(at - Date.now() + 10, LONGEST_TIMER_MS));
    return () => clearTimeout(timer);
  });
  return isOver;
}
