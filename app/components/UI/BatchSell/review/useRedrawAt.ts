import { useEffect, useReducer } from 'react';

/** Draws again when a time has come. */
export function useRedrawAt(timeMs: number | undefined): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (timeMs === undefined || timeMs <= Date.now()) return;
    const timer = setTimeout(redraw, timeMs - Date.now());
    return () => clearTimeout(timer);
  }, [timeMs]);
}
