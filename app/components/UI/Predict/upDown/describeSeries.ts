import type { LivelinePoint } from './livePoints';

/** What the live chart is to show. Times are in seconds. */
export type LivelineSeries = {
  /** Another key is another series, which never continues this one. */
  key: string;
  points: readonly LivelinePoint[];
  from: number;
  to: number;
  target?: number;
};

export type LivelineCommand =
  | { type: 'SET_SERIES'; payload: Omit<LivelineSeries, 'key' | 'target'> & { target: number | null } }
  | { type: 'ADD_POINTS'; payload: { points: readonly LivelinePoint[] } };

/** The least that has to be said to a page that shows one series for it to show the next. */
export function describeSeries(shown: LivelineSeries | undefined, next: LivelineSeries): LivelineCommand | undefined {
  const { key, points, from, to, target } = next;
  const last = shown?.points.at(-1);
  const isSameFrame = shown?.key === key && shown.from === from && shown.to === to && shown.target === target;
  if (!isSameFrame || (last && points.length === 0) || (last && points.at(-1)!.time < last.time)) {
    return { type: 'SET_SERIES', payload: { points, from, to, target: target ?? null } };
  }
  if (shown.points === points) return undefined;
  const added = last ? points.filter(({ time }) => time >= last.time) : points;
  return { type: 'ADD_POINTS', payload: { points: added } };
}
