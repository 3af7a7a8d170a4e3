/** The messages that the live chart's page sends to the app. */
export type LivelineMessage =
  | { type: 'CHART_READY' }
  | { type: 'ERROR'; payload: { message: string } }
  | { type: 'HOVER'; payload: unknown }
  | { type: 'WINDOW_CHANGE'; payload: { secs: number } }
  | { type: 'MODE_CHANGE'; payload: { mode: string } }
  | { type: 'SERIES_TOGGLE'; payload: { id: string; visible: boolean } }
  | { type: 'PERF'; payload: { renderMs: number; points: number } };

/**
 * Every field read from a payload has the type never, which fits any field of LivelineMessage, so
 * the readers below need no casts. The compiler therefore does not notice a wrong value: secs '9'
 * stays a string.
 */
type Fields = Record<string, never> | null | undefined;

/**
 * The mapped type demands one reader for each member of LivelineMessage, so a new message type
 * does not compile until it has a reader here.
 */
const READERS: { [Type in LivelineMessage['type']]: (payload: Fields) => Extract<LivelineMessage, { type: Type }> } = {
  CHART_READY: () => ({ type: 'CHART_READY' }),
  ERROR: (sent) => ({ type: 'ERROR', payload: { message: sent?.message ?? 'Unknown error' } }),
  HOVER: (sent) => ({ type: 'HOVER', payload: sent ?? null }),
  WINDOW_CHANGE: (sent) => ({ type: 'WINDOW_CHANGE', payload: { secs: sent?.secs ?? 0 } }),
  MODE_CHANGE: (sent) => ({ type: 'MODE_CHANGE', payload: { mode: sent?.mode ?? 'line' } }),
  // Because ?? replaces only null and undefined, an empty id and visible: false pass through
  // unchanged.
  SERIES_TOGGLE: (sent) => ({
    type: 'SERIES_TOGGLE',
    payload: { id: sent?.id ?? '', visible: sent?.visible ?? true },
  }),
  PERF: (sent) => ({ type: 'PERF', payload: { renderMs: sent?.renderMs ?? 0, points: sent?.points ?? 0 } }),
};

/** Fields are passed on unchecked, and missing ones get defaults. Returns null for an unknown message. */
export function parseWebViewMessage(value: unknown): LivelineMessage | null {
  if (typeof value !== 'object' || value === null) return null;
  const { type, payload } = value as { type?: unknown; payload?: Fields };
  // Only own keys count, otherwise a type such as "toString" would find an inherited function and
  // call it.
  return typeof type === 'string' && Object.hasOwn(READERS, type)
    ? READERS[type as LivelineMessage['type']](payload)
    : null;
}
