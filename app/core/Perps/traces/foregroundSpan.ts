import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import { buildPerpsCufStartTags } from './cufTags';

let running: string | undefined;

/** Starts measuring how long perps take to be ready after the app returns to the foreground. */
export function startPerpsForegroundSpan(): void {
  cancelPerpsForegroundSpan();
  running = crypto.randomUUID();
  trace({
    name: TraceName.PerpsForegroundToReady,
    op: TraceOperation.PerpsOperation,
    id: running,
    tags: buildPerpsCufStartTags(),
  });
}

/** Ends the measurement at the first ready screen or completed action. */
export const settlePerpsForegroundOnSpan = (name: string): void => end({ success: true, settled_on: name });

/** Called when the app was left again, or when no perps screen is open. */
export const cancelPerpsForegroundSpan = (): void => end({ success: false, reason: 'superseded' });

function end(data: Record<string, unknown>): void {
  if (!running) return;
  endTrace({ name: TraceName.PerpsForegroundToReady, id: running, data });
  running = undefined;
}
