import type { TraceFunction, TraceRequest, TraceSpan } from '@nembra/controller-host';
import { createModuleLogger, projectLogger } from './logger';

export const log = createModuleLogger(projectLogger, 'perf');

export function isPerfEnabled(): boolean {
  return projectLogger.enabled || log.enabled;
}

/** Milliseconds of a clock that never goes back. */
export function now(): number {
  return performance.now();
}

/**
 * Starts a measurement, and returns the function that ends it and logs the time. Both do nothing when the log is off.
 */
export function tick({ name, data }: Pick<TraceRequest, 'name' | 'data'>): () => void {
  if (!isPerfEnabled()) return () => {};
  const startedAt = now();
  return () => {
    const details = data === undefined ? '' : ` (${JSON.stringify(data)})`;
    log(`${name}${details}: ${(now() - startedAt).toFixed(2)}ms`);
  };
}

/** Wraps a trace function so that it also logs the time of each step while the debug log is on. */
export function withLocalPerfTrace(trace: TraceFunction): TraceFunction {
  return (async <Result>(request: TraceRequest, work: (span?: TraceSpan) => Result) => {
    const stop = tick(request);
    try {
      return await trace(request, work);
    } finally {
      stop();
    }
  }) as TraceFunction;
}
