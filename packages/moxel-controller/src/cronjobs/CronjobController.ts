/*
 * Keeps dated events for Moxels and sends a request to a Moxel when a date comes. One-time events
 * arrive through the messenger and recurring ones from a Moxel's permissions on install or update;
 * both are stored first and then given a timer. Only events due within a day have timers, and a
 * check every half day picks up the later ones. A due event is moved to its next date or removed
 * before its request goes out. Events loaded from the store stay idle until a reschedule, as the
 * constructor starts no timers.
 */
import {
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type Messenger,
} from '@nembra/controller-host';
import {
  type BackgroundEvent,
  type CronjobControllerActions,
  type CronjobControllerMethods,
  type CronjobRequest,
  getCronjobCaveatJobs,
  HandlerType,
  logError,
  type MoxelControllerActions,
  type MoxelControllerEvents,
  MoxelEndowments,
  Timer,
} from '@nembra/moxel-utils';
import type { PermissionControllerActions } from '@nembra/permission-controller';
import { ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import { getExecutionDate, getNextDate, getNow, getWaitMs, readSchedule } from './dates';

/** `isPaused`: the Moxel is disabled. */
type StoredEvent = BackgroundEvent & { isPaused?: boolean };
/**
 * Keyed by event id: a random one for one-time events, one built from the Moxel and the job's
 * position for recurring ones.
 */
export type CronjobControllerState = { events: Record<string, StoredEvent> };

/** Stores the events across restarts of the app. */
export type CronjobStateManager = {
  getInitialState(): CronjobControllerState | undefined;
  set(state: CronjobControllerState): void;
};

export type CronjobControllerMessenger = Messenger<
  'CronjobController',
  | ControllerGetStateAction<'CronjobController', CronjobControllerState>
  | CronjobControllerActions
  | MoxelControllerActions
  | PermissionControllerActions,
  ControllerStateChangeEvent<'CronjobController', CronjobControllerState> | MoxelControllerEvents
>;

/** The longest time for a timer. Later events get theirs in a later check. */
export const DAILY_TIMEOUT = 24 * 60 * 60_000;
/** A change of one event writes all of them, so their number is limited. */
const MOST_EVENTS = 100;

/**
 * The base controller is not asked to persist the events, since each change already hands them to
 * the state manager.
 */
const metadata = {
  events: { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
};

/**
 * Calls Moxels at scheduled times: for the jobs in their manifests, and for the events that they schedule themselves.
 */
export class CronjobController
  extends BaseController<'CronjobController', CronjobControllerState, CronjobControllerMessenger>
  implements CronjobControllerMethods
{
  readonly #stateManager: CronjobStateManager;
  /**
   * By event id. An event that is paused or more than a day away has no timer here.
   */
  readonly #timers = new Map<string, Timer>();
  /**
   * Undefined when the last check found no events; the next added event then starts the checks
   * again.
   */
  #nextLook: ReturnType<typeof setTimeout> | undefined;

  constructor(options: {
    messenger: CronjobControllerMessenger;
    state?: CronjobControllerState;
    stateManager: CronjobStateManager;
  }) {
    const { messenger, state, stateManager } = options;
    const stored = stateManager.getInitialState();
    // Stored events replace those of the given state as a whole; the two are not merged.
    super({ name: 'CronjobController', metadata, messenger, state: { events: {}, ...state, ...stored } });
    this.#stateManager = stateManager;
    messenger.registerMethodActionHandlers(this, ['schedule', 'cancel', 'get']);
    messenger.subscribe('MoxelController:moxelInstalled', ({ id }) => this.#renewJobs(id));
    messenger.subscribe('MoxelController:moxelUpdated', ({ id }) => this.#renewJobs(id));
    messenger.subscribe('MoxelController:moxelUninstalled', ({ id }) => this.#drop((event) => event.moxelId === id));
    messenger.subscribe('MoxelController:moxelEnabled', ({ id }) => this.#setPaused(id, false));
    messenger.subscribe('MoxelController:moxelDisabled', ({ id }) => this.#setPaused(id, true));
  }

  schedule({ moxelId, schedule, request }: { moxelId: string; schedule: string; request: CronjobRequest }): string {
    // Counts one-time events only, so a Moxel's jobs do not use up its limit. With 99 planned, one
    // more fits.
    if (this.get(moxelId).length >= MOST_EVENTS) {
      throw rpcErrors.limitExceeded('The Moxel has scheduled too many events.');
    }
    const id = crypto.randomUUID();
    // The date is worked out before anything is stored, so an unreadable or too long schedule
    // throws and leaves no event behind.
    this.#add({ id, moxelId, request, schedule, date: getExecutionDate(schedule), scheduledAt: getNow() });
    return id;
  }

  cancel(moxelId: string, id: string): void {
    const event = Object.hasOwn(this.state.events, id) ? this.state.events[id] : undefined;
    // Unknown, foreign and recurring events give the same error, so a Moxel learns nothing about
    // the events of others and cannot cancel its manifest's jobs.
    if (event?.moxelId !== moxelId || event.recurring)
      throw new Error(`A background event with the id of "${id}" was not found.`);
    this.#drop((candidate) => candidate.id === id);
  }

  get(moxelId: string): BackgroundEvent[] {
    return Object.values(this.state.events).filter((event) => event.moxelId === moxelId && !event.recurring);
  }

  /** Sets the timers of all events that are due soon, and checks again within a day. A missed event runs once. */
  reschedule(): void {
    // Keeps a single check pending when this is called between two checks.
    clearTimeout(this.#nextLook);
    const events = Object.values(this.state.events);
    for (const event of events) this.#startTimer(event);
    // Half the timer limit leaves room to spare: an event 30 hours away gets no timer now, but at
    // the next check it is 18 hours away and gets one.
    this.#nextLook = events.length > 0 ? setTimeout(() => this.reschedule(), DAILY_TIMEOUT / 2) : undefined;
  }

  /** Removes all events when the wallet is deleted. */
  clear(): void {
    this.#drop(() => true);
  }

  /**
   * Stops the timers but leaves the events stored, so that a later controller can take them up.
   */
  override destroy(): void {
    super.destroy();
    clearTimeout(this.#nextLook);
    for (const timer of this.#timers.values()) timer.cancel();
  }

  /** Replaces the Moxel's jobs with those of its current permissions. */
  #renewJobs(moxelId: string): void {
    // Must come before the new jobs are added. Their ids repeat, and a timer left under the same
    // id would keep the new job from getting its own. One-time events survive an update.
    this.#drop((event) => event.moxelId === moxelId && event.recurring === true);
    const permissions = this.messenger.call('PermissionController:getPermissions', moxelId);
    const jobs = getCronjobCaveatJobs(permissions?.[MoxelEndowments.Cronjob]) ?? [];
    for (const [index, job] of jobs.entries()) {
      const schedule = readSchedule(job);
      const id = `cronjob-${moxelId}-${index}`;
      const date = this.#findNextDate(moxelId, schedule);
      // A job without a date is left out, and the remaining jobs are still added.
      if (!date) continue;
      this.#add({ id, moxelId, request: job.request, schedule, recurring: true, date, scheduledAt: getNow() });
    }
  }

  /** Undefined for a schedule without a future date. */
  #findNextDate(moxelId: string, schedule: string): string | undefined {
    // Catches here so that one bad schedule neither ends the loop over the jobs nor stops a due
    // event halfway.
    try {
      return getNextDate(schedule);
    } catch (error) {
      logError(`A job of Moxel "${moxelId}" cannot be scheduled.`, error);
      return undefined;
    }
  }

  #add(event: StoredEvent): void {
    this.#change((events) => {
      events[event.id] = event;
    });
    this.#startTimer(event);
    // A check that is already pending keeps its time; otherwise frequent additions could push it
    // back again and again.
    this.#nextLook ??= setTimeout(() => this.reschedule(), DAILY_TIMEOUT / 2);
  }

  #startTimer(event: StoredEvent): void {
    // One timer for each event id, which makes repeated reschedules harmless.
    if (event.isPaused || this.#timers.has(event.id)) return;
    // Negative for a missed event, which then gets the shortest timer of 1 ms.
    const waitMs = getWaitMs(event.date);
    if (waitMs > DAILY_TIMEOUT) return;
    // Never runs synchronously: a due event could schedule the next one, and so on without end.
    const timer = new Timer(Math.max(1, waitMs));
    this.#timers.set(event.id, timer);
    timer.start(() => this.#execute(event.id));
  }

  #execute(id: string): void {
    // The spent timer has to go first, or the event's next date would be taken as already timed.
    this.#timers.delete(id);
    const event = this.state.events[id];
    if (!event) return;
    const { moxelId, request, schedule, recurring } = event;
    // Updates the event before the call: if it crashes the app, it must not do so at every start.
    const date = recurring && this.#findNextDate(moxelId, schedule);
    // The next date counts from now, not from the stored date, so missed runs merge into one: a
    // ten-minute job due at 00:30 but run at 01:20 moves on to 01:30. One-time events have no next
    // date and are removed.
    if (date) {
      const next = { ...event, date };
      this.#change((events) => {
        events[id] = next;
      });
      this.#startTimer(next);
    } else this.#drop((candidate) => candidate.id === id);
    // Not awaited. A failed request is only logged, and since the event has already moved on, that
    // run is not repeated.
    this.messenger
      .call('MoxelController:handleRequest', {
        moxelId,
        origin: ORIGIN_NEMBRA,
        handler: HandlerType.OnCronjob,
        request,
      })
      .catch((error) => logError(`An error occurred while executing an event for Moxel "${moxelId}":`, error));
  }

  /**
   * The dates stay as they are during a pause. A date that passes meanwhile is therefore overdue
   * on enabling, and its event runs once, right after.
   */
  #setPaused(moxelId: string, isPaused: boolean): void {
    const own = Object.values(this.state.events).filter((event) => event.moxelId === moxelId);
    if (own.length === 0) return;
    this.#change((events) => {
      for (const { id } of own) events[id]!.isPaused = isPaused;
    });
    for (const { id } of own) if (isPaused) this.#stopTimer(id);
    // Goes over the events of all Moxels, but those with a timer are skipped.
    if (!isPaused) this.reschedule();
  }

  #drop(isMeant: (event: StoredEvent) => boolean): void {
    const dropped = Object.values(this.state.events).filter(isMeant);
    // Without a match, nothing is written to the store.
    if (dropped.length === 0) return;
    for (const { id } of dropped) this.#stopTimer(id);
    this.#change((events) => {
      for (const { id } of dropped) delete events[id];
    });
  }

  #stopTimer(id: string): void {
    this.#timers.get(id)?.cancel();
    this.#timers.delete(id);
  }

  /**
   * Changes to the events go through here, because a direct update would leave the stored copy
   * behind.
   */
  #change(change: (events: CronjobControllerState['events']) => void): void {
    this.update((state) => {
      change(state.events);
      return undefined;
    });
    // Comes after the update, so that the store receives the new events and not the old ones.
    this.#stateManager.set(this.state);
  }
}
