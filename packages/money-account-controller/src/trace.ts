import type { DebugLogger, TraceRequest } from '@nembra/controller-host';

/** Reports finished requests. */
export type DataFetchTracer = (request: TraceRequest, callback: () => void) => unknown;

export type DataFetchTrace = { name: string; data: Record<string, string> };

/**
 * Runs the work and reports its duration and outcome afterwards. The result does not wait for the report, and a
 * failed report is ignored.
 */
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
