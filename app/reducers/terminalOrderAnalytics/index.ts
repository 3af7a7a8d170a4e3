import type { UnknownAction } from '@reduxjs/toolkit';
import type { CreatedActions } from '~/reducers/createSliceReducer';

type Action = CreatedActions<typeof import('~/actions/terminalOrderAnalytics')>;

/** The time at which an order's end was reported, in milliseconds since the epoch, by internal order code. */
export type TerminalOrderAnalyticsState = Readonly<Record<string, number>>;

export const TERMINAL_ORDER_ANALYTICS_TTL_MS = 7_776_000_000;

export function terminalOrderAnalyticsReducer(
  state: TerminalOrderAnalyticsState = {},
  unknown: UnknownAction,
): TerminalOrderAnalyticsState {
  const action = unknown as Action;
  if (action.type === 'CLEAR_TERMINAL_ORDER_ANALYTICS_ENTRIES') return {};
  if (action.type !== 'MARK_TERMINAL_ORDER_ANALYTICS_EMITTED_ENTRY') return state;
  const young = Object.entries(state).filter(([, time]) => action.now - time <= TERMINAL_ORDER_ANALYTICS_TTL_MS);
  return { ...Object.fromEntries(young), [action.code]: action.now };
}
