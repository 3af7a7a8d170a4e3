import { AppLogger } from '~/util/logger';
import { ControllerStorage, persistKeyOf } from './ControllerStorage';

export type PersistController = {
  /** Schedules a write, which happens after a short time without changes. Never throws. */
  (state: object, controllerName: string): void;
  /** Resolves when the last state is on disk; rejects if it can't be written. */
  flush(): Promise<void>;
  /** Starts no write before the task has ended. */
  waitFor(task: Promise<void>): void;
  /** Stops all further writes. */
  retire(): void;
};

/**
 * The longest delay of a write. While accounts are created, the vault changes for many seconds, and a crash must not
 * lose all of them.
 */
const LONGEST_WAIT_MS = 2_000;

/** Creates the writer of a controller. Of several quick changes it writes only the last state. */
export function createPersistController(wait = 200): PersistController {
  type Pending = { state: object; controllerName: string };
  let pending: Pending | undefined;
  let latest: Pending | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let dueAt = 0;
  let latestDueAt = 0;
  let writing: Promise<void> = Promise.resolve();
  let awaited: Promise<unknown> = Promise.resolve();
  let isRetired = false;

  const persist = (state: object, controllerName: string) => {
    if (isRetired) return;
    latest = { state, controllerName };
    const now = performance.now();
    if (!pending) latestDueAt = now + LONGEST_WAIT_MS;
    pending = latest;
    dueAt = Math.min(now + wait, latestDueAt);
    timer ??= setTimeout(writeWhenDue, wait);
  };

  // Use one timer for several changes: a new one for each would take longer than the change itself.
  const writeWhenDue = () => {
    timer = undefined;
    const rest = dueAt - performance.now();
    if (rest > 0) timer = setTimeout(writeWhenDue, Math.min(rest, wait));
    else writePending().catch(() => undefined);
  };

  const writePending = () => {
    clearTimeout(timer);
    timer = undefined;
    const next = pending;
    if (!next) return writing;
    pending = undefined;
    writing = awaited
      .then(() => write(next.state, next.controllerName))
      .catch((error) => {
        // Let the next flush retry this state, unless there is a newer one, which can already be on the disk.
        if (next === latest) pending = next;
        throw error;
      });
    return writing;
  };

  const flush = async () => {
    await writing.catch(() => undefined);
    await writePending();
  };

  const waitFor = (task: Promise<void>) => {
    awaited = task.catch(() => undefined);
  };

  const retire = () => {
    isRetired = true;
    latest = undefined;
    pending = undefined;
    clearTimeout(timer);
  };

  return Object.assign(persist, { flush, waitFor, retire });
}

async function write(state: object, controllerName: string): Promise<void> {
  try {
    await ControllerStorage.setItem(persistKeyOf(controllerName), JSON.stringify(state));
    AppLogger.log(`${controllerName} state persisted successfully`);
  } catch (error) {
    AppLogger.error(error, `Failed to persist ${controllerName} state`);
    throw error;
  }
}
