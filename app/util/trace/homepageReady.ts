import { TraceName } from './names';
import { endTrace, trace } from './trace';

let started = 0;
let running: string | undefined;

/**
 * Measures the time until the home page is shown. Returns a token with which only this measurement can be cancelled.
 */
export function startHomepageReadyTrace({ source, appStartType }: { source: string; appStartType: string }): string {
  running = String(++started);
  trace({ name: TraceName.HomepageReady, id: running, tags: { source, app_start_type: appStartType } });
  return running;
}

/** Called when the home page is shown. */
export function endHomepageReadyTrace(): void {
  end({ success: true });
}

export function cancelHomepageReadyTrace({ reason, traceToken }: { reason: string; traceToken: string }): void {
  if (traceToken === running) end({ success: false, reason });
}

function end(data: Record<string, unknown>): void {
  if (running) endTrace({ name: TraceName.HomepageReady, id: running, data });
  running = undefined;
}
