export type TraceAttributes = Record<string, string | number | boolean>;

/** A measurement in progress, which can be the parent of another. */
export type TraceSpan = { readonly name: string };

export type TraceRequest = {
  name: string;
  /** Distinguishes measurements of one name that run at the same time. */
  id?: string;
  op?: string;
  tags?: TraceAttributes;
  data?: Record<string, unknown>;
  parentContext?: TraceSpan;
  /** Milliseconds since 1970; defaults to now. */
  startTime?: number;
  /** Start a new trace when there is no parent. */
  forceTransaction?: boolean;
};

/**
 * Measures a task. Controllers receive it as their `trace` option. With a callback, it returns the callback's result,
 * and throws its error.
 */
export type TraceFunction = {
  <Result>(request: TraceRequest, callback: (span?: TraceSpan) => Result): Result;
  (request: TraceRequest): TraceSpan | undefined;
};

/** Used when nothing is measured. */
export const traceFallback: TraceFunction = <Result>(_request: TraceRequest, callback?: (span?: TraceSpan) => Result) =>
  callback?.() as Result;
