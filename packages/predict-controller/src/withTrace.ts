import type { TraceAttributes } from '@nembra/controller-host';
import { ensureError, isNetworkError } from './errors';
import { log } from './polymarket/platform';
import type { PredictTracer } from './types/platform';
import type { PredictControllerState } from './types/state';

export type Traceable = {
  tracer: PredictTracer;
  update(change: (state: PredictControllerState) => void): void;
  report(error: Error, method: string, extras: Record<string, unknown>): void;
};

export type WithTraceOptions<Result> = {
  method: string;
  trace: { name: string; op: string; tags: TraceAttributes; data?: Record<string, unknown> };
  errorContext?: Record<string, unknown>;
  /** The error code for a thrown value that is no error. */
  fallbackErrorCode?: string;
  traceData?(result: Result): TraceAttributes;
  onSuccess?(result: Result): void;
  updateErrorState?: boolean;
};

/** Measures an operation, and stores the result of the last one in the state. */
export async function withTrace<Result>(
  { tracer, update, report }: Traceable,
  options: WithTraceOptions<Result>,
  operation: () => Promise<Result>,
): Promise<Result> {
  const { method, errorContext = {}, fallbackErrorCode, updateErrorState = true } = options;
  const { name, op, tags, data } = options.trace;
  const id = `${method}-${Date.now()}`;
  const note = (lastError: string | null) => {
    if (!updateErrorState) return;
    update((state) => {
      state.lastError = lastError;
      state.lastUpdateTimestamp = Date.now();
    });
  };
  let endData: TraceAttributes = {};
  tracer.trace({ name, op, id, tags, ...(data && { data }) });
  try {
    const result = await operation();
    note(null);
    options.onSuccess?.(result);
    endData = { success: true, ...options.traceData?.(result) };
    return result;
  } catch (error) {
    const text = error instanceof Error ? error.message : (fallbackErrorCode ?? 'Unknown error');
    note(text);
    endData = { success: false, error: text };
    if (isNetworkError(error)) log(`withTrace: network error in ${method}`, text);
    else report(ensureError(error), method, errorContext);
    throw error;
  } finally {
    tracer.endTrace({ name, id, data: endData });
  }
}
