export type ReportTags = Record<string, string | number | boolean>;

export type ExceptionValue = { type?: string; value?: string; stacktrace?: { frames: StackFrame[] } };
export type StackFrame = { function?: string; filename?: string; lineno?: number; colno?: number };

export type Breadcrumb = {
  category?: string;
  message?: string;
  level?: 'info' | 'warning' | 'error';
  data?: Record<string, unknown>;
};

/** An error on its way to the crash-reporting service. */
export type ErrorReport = {
  message?: string;
  exception?: { values?: ExceptionValue[] };
  /** Reports with the same fingerprint are grouped by the service. */
  fingerprint?: string[];
  tags?: ReportTags;
  extra?: Record<string, unknown>;
  contexts?: Record<string, Record<string, unknown> | undefined>;
  breadcrumbs?: (Breadcrumb & { timestamp: number })[];
};

/** The duration of a step, for the crash-reporting service. Times are in seconds. */
export type PerformanceEvent = {
  type: 'transaction';
  transaction?: string;
  start_timestamp?: number;
  timestamp?: number;
  tags?: Record<string, unknown>;
  contexts?: { trace?: { data?: Record<string, unknown>; [field: string]: unknown } };
};
