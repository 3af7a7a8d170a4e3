import { settingsUnread } from '~/actions/settings';
import { appState } from '~/platform/app-state';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { version } from './migrations';
import { createPersistController, persistKeyOf, readPersistedState, toStorageFileName } from './persistence';
import { type PersistedSlices, pickPersisted, rehydrate } from './rootReducer';
import { PERSISTED_SLICE_NAMES } from './slices';
import type { AppStore } from './types';

const FILE = 'root';

export type SlicePersistence = {
  /** Resolves when all changes are on disk; rejects if one can't be written. */
  flush(): Promise<void>;
  stop(): void;
};

let running: SlicePersistence | undefined;
let replaceUnread: (() => void) | undefined;

/** Resolves when all changes of the slices are on disk; rejects if one can't be written. */
export async function flushSlices(): Promise<void> {
  await running?.flush();
}

/**
 * Replaces the stored slices with the present ones when the wallet is erased, also a file that could not be read. A
 * file that can't be written is removed.
 */
export async function replaceStoredSlices(): Promise<void> {
  replaceUnread?.();
  await flushSlices().catch(() => fileStorage.remove(toStorageFileName(persistKeyOf(FILE))));
}

/** Loads the stored slices into the store, and saves them after each change. */
export async function persistSlices(store: AppStore): Promise<SlicePersistence> {
  replaceUnread = undefined;
  let persisted: PersistedSlices;
  try {
    persisted = (await readPersistedState(FILE)) ?? {};
  } catch (error) {
    AppLogger.error(error, 'The settings could not be read');
    store.dispatch(settingsUnread());
    running = leaveUnread(store);
    return running;
  }
  store.dispatch(rehydrate(persisted));
  running = writeChanges(store);
  return running;
}

/**
 * Keeps an unreadable file instead of overwriting it: this run goes on without the user's settings, the next may read
 * them.
 */
function leaveUnread(store: AppStore): SlicePersistence {
  let replacement: SlicePersistence | undefined;
  replaceUnread = () => {
    replacement ??= writeChanges(store, { isOnDisk: false });
  };
  return {
    async flush() {
      if (!replacement) throw new Error('The settings cannot be stored in this run');
      await replacement.flush();
    },
    stop: () => replacement?.stop(),
  };
}

function writeChanges(store: AppStore, { isOnDisk } = { isOnDisk: true }): SlicePersistence {
  const write = createPersistController();
  let onDisk = isOnDisk ? store.getState() : undefined;
  const writeChange = () => {
    const state = store.getState();
    if (PERSISTED_SLICE_NAMES.every((name) => state[name] === onDisk?.[name])) return;
    onDisk = state;
    write({ ...pickPersisted(state), _persist: { version } }, FILE);
  };
  const stopFollowing = store.subscribe(writeChange);
  writeChange();
  // Save at once, because the system can end an app in the background at any time.
  const stopListening = appState.subscribe((phase) => {
    if (phase === 'background') write.flush().catch(() => undefined);
  });
  return {
    flush: write.flush,
    stop() {
      stopFollowing();
      stopListening();
      write.retire();
    },
  };
}
