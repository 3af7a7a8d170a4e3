import type { DebugLogger, TraceRequest } from '@nembra/controller-host';

/** Is told of requests that have ended. */
export type DataFetchTracer = (request: TraceRequest, callback: () => void) => unknown;

export type DataFetchTrace = { name: string; data: Record<string, string> };

/** Does the work, and afterwards tells how it went. Nobody waits for that, and its failure harms nobody. */
export async function traceNetworkRequest<Result>(
  { log, trace }: { log: DebugLogger; trace: DataFetchTracer },
  { data, name }: DataFetchTrace,
  work: () => Promise<Result>,
): Promise<Result> {
  const startTime = Date.now();
  const tell = async (outcome: { success: boolean; errorName?: string }) => {
    try {
      await trace({ name, startTime, data: { ...data, ...outcome } }, () => {});
    } catch (error) {
      log('Failed to emit trace', { name, error });
    }
  };
  try {
    const result = await work();
    void tell({ success: true });
    return result;
  } catch (error) {
    void tell({ success: false, errorName: error instanceof Error ? error.name : typeof error });
    throw error;
  }
}
