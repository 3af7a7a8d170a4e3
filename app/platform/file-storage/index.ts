// Use the legacy library. In the newer one, each `File` parses its URL in JavaScript, which was the slowest part of a
// start. Its move also deletes the old file before it renames the new one, while this one replaces it atomically.
import {
  deleteAsync,
  documentDirectory,
  getInfoAsync,
  makeDirectoryAsync,
  moveAsync,
  readAsStringAsync,
  readDirectoryAsync,
  writeAsStringAsync,
} from 'expo-file-system/legacy';
import { checkFileName } from './checkFileName';
import { type FileStorage, FileStorageError } from './types';

export { type FileStorage, FileStorageError, type FileStorageErrorCode } from './types';

const FOLDER = `${documentDirectory}persistStore`;
const isLeftover = (name: string) => name.startsWith('.');

let lastChange: Promise<unknown> = Promise.resolve();

export const fileStorage: FileStorage = {
  async read(name) {
    checkFileName(name);
    return attempt('read', name, async () => {
      const path = pathOf(name);
      return (await exists(path)) ? readAsStringAsync(path) : undefined;
    });
  },

  write(name, text) {
    return inTurn(name, 'write', async () => {
      await makeDirectoryAsync(FOLDER, { intermediates: true });
      const beside = pathOf(`.${name}`);
      await writeAsStringAsync(beside, text);
      await moveAsync({ from: beside, to: pathOf(name) });
    });
  },

  remove(name) {
    return inTurn(name, 'remove', () => deleteAsync(pathOf(name), { idempotent: true }));
  },

  list: (prefix = '') =>
    attempt('list', prefix, async () =>
      (await fileNames()).filter((name) => !isLeftover(name) && name.startsWith(prefix)).sort(),
    ),

  // Queue this, so that the temporary file of a running write is not deleted as a leftover.
  removeLeftovers: () =>
    inTurn('leftovers', 'remove', async () => {
      for (const name of (await fileNames()).filter(isLeftover)) await deleteAsync(pathOf(name));
    }),
};

// Names that pass `checkFileName` need no URL encoding.
function pathOf(name: string): string {
  return `${FOLDER}/${name}`;
}

async function exists(path: string): Promise<boolean> {
  return (await getInfoAsync(path)).exists;
}

async function fileNames(): Promise<string[]> {
  return (await exists(FOLDER)) ? readDirectoryAsync(FOLDER) : [];
}

/**
 * Runs all changes one after the other: two writes of one name would share a temporary file, and the older could win.
 */
async function inTurn(name: string, action: string, change: () => Promise<void>): Promise<void> {
  checkFileName(name);
  const turn = lastChange.then(() => attempt(action, name, change));
  lastChange = turn.catch(() => undefined);
  return turn;
}

async function attempt<T>(action: string, name: string, run: () => Promise<T>): Promise<T> {
  try {
    return await run();
  } catch (error) {
    throw new FileStorageError(`File storage could not ${action} ${name}: ${error}`, 'failed');
  }
}
