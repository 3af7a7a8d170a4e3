/*
 * Computes the status that follows when an event happens to a Moxel, from a fixed table and
 * without keeping any state itself.
 */
import { MoxelStatus, MoxelStatusEvents } from '@nembra/moxel-utils';

const { Installing, Updating, Running, Stopped, Crashed } = MoxelStatus;
const { Start, Stop, Crash, Update } = MoxelStatusEvents;

/**
 * A missing entry means that the event is not allowed: a Moxel that is Stopped has none for Crash,
 * so nextStatus throws. No event leads back to Installing.
 */
const TRANSITIONS: Record<MoxelStatus, Partial<Record<MoxelStatusEvents, MoxelStatus>>> = {
  [Installing]: { [Start]: Running },
  [Updating]: { [Start]: Running, [Stop]: Stopped },
  [Running]: { [Stop]: Stopped, [Crash]: Crashed },
  [Stopped]: { [Start]: Running, [Update]: Updating },
  [Crashed]: { [Start]: Running, [Update]: Updating },
};

type StatusEvent = { status: MoxelStatus; event: MoxelStatusEvents; enabled: boolean };

/** Throws when the status does not allow the event, and when a disabled Moxel is to start. */
export function nextStatus({ status, event, enabled }: StatusEvent): MoxelStatus {
  const next = TRANSITIONS[status][event];
  if (!next || (event === Start && !enabled)) throw new Error(`A Moxel that is ${status} cannot ${event}.`);
  return next;
}
