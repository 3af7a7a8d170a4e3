export type TraceAttributes = Record<string, string | number | boolean>;

/** A measured step under way. It may be given as the parent of another. */
export type TraceSpan = { readonly name: string };

export type TraceRequest = {
  name: string;
  /** Tells apart steps of one name that run at the same time. */
  id?: string;
  op?: string;
  tags?: TraceAttributes;
  data?: Record<string, unknown>;
  parentContext?: TraceSpan;
  /** Milliseconds since the epoch; now when absent. */
  startTime?: number;
  /** Without a parent, begin a trace of its own. */
  forceTransaction?: boolean;
};

/**
 * Measures a step. Controllers are given it as their `trace` option. With a callback it gives back what the callback
 * returns, and its failure.
 */
export type TraceFunction = {
  <Result>(request: TraceRequest, callback: (span?: TraceSpan) => Result): Result;
  (request: TraceRequest): TraceSpan | undefined;
};

/** Stands in where nothing is measured. */
export const traceFallback: TraceFunction = <Result>(_request: TraceRequest, callback?: (span?: TraceSpan) => Result) =>
  callback?.() as Result;
