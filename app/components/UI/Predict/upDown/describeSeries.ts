import type { LivelinePoint } from './livePoints';

/** The data of the live chart. Times are in seconds. */
export type LivelineSeries = {
  /** A new key starts a new series, which does not continue the old one. */
  key: string;
  points: readonly LivelinePoint[];
  from: number;
  to: number;
  target?: number;
};

export type LivelineCommand =
  | { type: 'SET_SERIES'; payload: Omit<LivelineSeries, 'key' | 'target'> & { target: number | null } }
  | { type: 'ADD_POINTS'; payload: { points: readonly LivelinePoint[] } };

/** The smallest command with which the page can update from one series to the next. */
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
