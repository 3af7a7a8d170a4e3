import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import { buildPerpsCufStartTags } from './cufTags';

let running: string | undefined;

/** The app is back, and the perps screens have to catch up. */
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

/** A perps screen is ready, or an action is done: the first after the return ends the measurement. */
export const settlePerpsForegroundOnSpan = (name: string): void => end({ success: true, settled_on: name });

/** The app was left again, or no perps screen is open. */
export const cancelPerpsForegroundSpan = (): void => end({ success: false, reason: 'superseded' });

function end(data: Record<string, unknown>): void {
  if (!running) return;
  endTrace({ name: TraceName.PerpsForegroundToReady, id: running, data });
  running = undefined;
}
