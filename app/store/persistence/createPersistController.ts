import { AppLogger } from '~/util/logger';
import { ControllerStorage, persistKeyOf } from './ControllerStorage';

export type PersistController = {
  /** Writes the state once no other has come for a while. Never fails. */
  (state: object, controllerName: string): void;
  /** Resolves when all that was handed over is on disk; fails when it could not be written. */
  flush(): Promise<void>;
  /** Writes nothing more. */
  retire(): void;
};

/** While accounts are made, the vault changes for many seconds without a pause. A crash must not take all of them. */
const LONGEST_WAIT_MS = 2_000;

/** Makes the writer of one controller: it keeps only the last state of a burst. */
export function createPersistController(wait = 200): PersistController {
  type Pending = { state: object; controllerName: string };
  let pending: Pending | undefined;
  let latest: Pending | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let dueAt = 0;
  let latestDueAt = 0;
  let writing: Promise<void> = Promise.resolve();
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

  // One timer for a burst: a new one for each change would cost more than the change itself.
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
    writing = write(next.state, next.controllerName).catch((error) => {
      // The next flush tries this one again, unless a newer state has come: that may be on the disk by now.
      if (next === latest) pending = next;
      throw error;
    });
    return writing;
  };

  const flush = async () => {
    await writing.catch(() => undefined);
    await writePending();
  };

  const retire = () => {
    isRetired = true;
    latest = undefined;
    pending = undefined;
    clearTimeout(timer);
  };

  return Object.assign(persist, { flush, retire });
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
