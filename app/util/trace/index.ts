import type { TraceAttributes, TraceRequest, TraceSpan } from '@nembra/controller-host';

export type { TraceRequest, TraceSpan } from '@nembra/controller-host';
export * from './names';

export type EndTraceRequest = {
  name: string;
  id?: string;
  /** Milliseconds since the epoch; now when absent. */
  timestamp?: number;
  data?: Record<string, unknown>;
};

/** Starts measuring a step, or runs a callback as one and gives back its result. Nothing is measured without consent. */
export function trace<Result>(request: TraceRequest, callback: (span?: TraceSpan) => Result): Result;
export function trace(request: TraceRequest): TraceSpan | undefined;
export function trace<Result>(_request: TraceRequest, callback?: (span?: TraceSpan) => Result): Result | undefined {
  return callback?.();
}

/** Ends the step that was started with the same name and id. */
export function endTrace(_request: EndTraceRequest): void {}

/** The running step of this name and id, to be the parent of others. */
export function getTraceContext(_request: { name: string; id?: string }): TraceSpan | undefined {
  return undefined;
}

/** Marks a step, as with `success` false and the failure's name. */
export function annotateTrace(_span: TraceSpan | undefined, _attributes: TraceAttributes): void {}
