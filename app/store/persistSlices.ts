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
  /** Resolves when every change is on disk; fails when one could not be written. */
  flush(): Promise<void>;
  stop(): void;
};

let running: SlicePersistence | undefined;
let replaceUnread: (() => void) | undefined;

/** Resolves when every change of the slices is on disk; fails when one could not be written. */
export async function flushSlices(): Promise<void> {
  await running?.flush();
}

/**
 * Leaves nothing on disk that is older than the present slices, for a wallet that is erased. A file that could not be read
 * is replaced, and one that cannot be written goes.
 */
export async function replaceStoredSlices(): Promise<void> {
  replaceUnread?.();
  await flushSlices().catch(() => fileStorage.remove(toStorageFileName(persistKeyOf(FILE))));
}

/** Fills the store from what the last run has left, and writes the slices back after each change. */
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

/** What cannot be read must not be written over: this run goes on without the user's choices, the next may have them. */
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
  // The system may end an app in the background at any time.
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
