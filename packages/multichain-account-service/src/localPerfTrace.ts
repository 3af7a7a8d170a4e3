import type { TraceFunction, TraceRequest, TraceSpan } from '@nembra/controller-host';
import { createModuleLogger, projectLogger } from './logger';

export const log = createModuleLogger(projectLogger, 'perf');

export function isPerfEnabled(): boolean {
  return projectLogger.enabled || log.enabled;
}

/** A clock that never goes back, in milliseconds with fractions. */
export function now(): number {
  return performance.now();
}

/** Starts measuring and gives the function that ends it and logs the time; neither does anything without the log. */
export function tick({ name, data }: Pick<TraceRequest, 'name' | 'data'>): () => void {
  if (!isPerfEnabled()) return () => {};
  const startedAt = now();
  return () => {
    const details = data === undefined ? '' : ` (${JSON.stringify(data)})`;
    log(`${name}${details}: ${(now() - startedAt).toFixed(2)}ms`);
  };
}

/** The same trace function, which also logs how long each step takes while the debug log is on. */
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
