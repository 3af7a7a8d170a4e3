export const markTerminalOrderAnalyticsEmittedEntry = (code: string) =>
  ({ type: 'MARK_TERMINAL_ORDER_ANALYTICS_EMITTED_ENTRY', code, now: Date.now() }) as const;
export const clearTerminalOrderAnalyticsEntries = () => ({ type: 'CLEAR_TERMINAL_ORDER_ANALYTICS_ENTRIES' }) as const;
