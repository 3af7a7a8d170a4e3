/*
 * Stores log entries in a controller's state and, when one is added, drops the oldest beyond 500.
 * Entries can be added through the messenger action; `clear` is not registered as one, so it needs
 * the instance itself. Each change builds a new `logs` object, and trimming judges age by the
 * order of its keys, not by the timestamps.
 */
import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type Messenger,
} from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

/** A notable event, such as a signature request. It must never contain a secret. */
export type Log = { type: string; data: Json };
/**
 * `id` is also the entry's key in `logs`; `timestamp` is in milliseconds since 1970.
 */
export type LogEntry = { id: string; timestamp: number; log: Log };

export type LoggingControllerState = {
  /** By id, the oldest first. */
  logs: Record<string, LogEntry>;
};

export type LoggingControllerActions =
  | ControllerGetStateAction<'LoggingController', LoggingControllerState>
  | ActionsOf<'LoggingController', LoggingController, 'add'>;
export type LoggingControllerEvents = ControllerStateChangeEvent<'LoggingController', LoggingControllerState>;
export type LoggingControllerMessenger = Messenger<
  'LoggingController',
  LoggingControllerActions,
  LoggingControllerEvents
>;

export const getDefaultLoggingControllerState = (): LoggingControllerState => ({ logs: {} });

const MAX_ENTRIES = 500;
const metadata = {
  logs: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: false },
};

/** Keeps the latest notable events for the logs that a user can send to support. */
export class LoggingController extends BaseController<
  'LoggingController',
  LoggingControllerState,
  LoggingControllerMessenger
> {
  constructor({
    messenger,
    state,
  }: { messenger: LoggingControllerMessenger; state?: Partial<LoggingControllerState> }) {
    super({
      name: 'LoggingController',
      metadata,
      messenger,
      state: { ...getDefaultLoggingControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, ['add']);
  }

  add(log: Log): void {
    const entry = { id: crypto.randomUUID(), timestamp: Date.now(), log };
    // Objects keep string keys in the order of insertion, and a UUID is never taken for an array
    // index, so the oldest entry stays in front. With 500 entries stored, the new one makes 501
    // and `slice` leaves out the first.
    const entries = [...Object.entries(this.state.logs), [entry.id, entry] as const].slice(-MAX_ENTRIES);
    this.update(() => ({ logs: Object.fromEntries(entries) }));
  }

  clear(): void {
    this.update(getDefaultLoggingControllerState);
  }
}
