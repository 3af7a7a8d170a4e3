import { appState } from '~/platform/app-state';
import { AppLogger } from '~/util/logger';
import { version } from './migrations';
import { createPersistController, readPersistedState } from './persistence';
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

/** Resolves when every change of the slices is on disk; fails when one could not be written. */
export async function flushSlices(): Promise<void> {
  await running?.flush();
}

/** Fills the store from what the last run has left, and writes the slices back after each change. */
export async function persistSlices(store: AppStore): Promise<SlicePersistence> {
  let persisted: PersistedSlices;
  try {
    persisted = (await readPersistedState(FILE)) ?? {};
  } catch (error) {
    // What cannot be read must not be written over: this run goes on without the user's choices, the next may have them.
    AppLogger.error(error, 'The settings could not be read');
    return { flush: async () => undefined, stop() {} };
  }
  store.dispatch(rehydrate(persisted));
  running = writeChanges(store);
  return running;
}

function writeChanges(store: AppStore): SlicePersistence {
  const write = createPersistController();
  let onDisk = store.getState();
  const stopFollowing = store.subscribe(() => {
    const state = store.getState();
    if (PERSISTED_SLICE_NAMES.every((name) => state[name] === onDisk[name])) return;
    onDisk = state;
    write({ ...pickPersisted(state), _persist: { version } }, FILE);
  });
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
