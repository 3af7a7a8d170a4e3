import { Directory, File, Paths } from 'expo-file-system';
// The newer move deletes the old file before it renames the new one; this one replaces it in a single step.
import { moveAsync, writeAsStringAsync } from 'expo-file-system/legacy';
import { checkFileName } from './checkFileName';
import { type FileStorage, FileStorageError } from './types';

export { type FileStorage, FileStorageError, type FileStorageErrorCode } from './types';

const folder = new Directory(Paths.document, 'persistStore');
const isLeftover = (file: { name: string }) => file.name.startsWith('.');

let lastChange: Promise<unknown> = Promise.resolve();

export const fileStorage: FileStorage = {
  async read(name) {
    checkFileName(name);
    const file = new File(folder, name);
    return attempt('read', name, async () => (file.exists ? await file.text() : undefined));
  },

  write(name, text) {
    return inTurn(name, 'write', async () => {
      folder.create({ intermediates: true, idempotent: true });
      const beside = new File(folder, `.${name}`);
      await writeAsStringAsync(beside.uri, text);
      await moveAsync({ from: beside.uri, to: new File(folder, name).uri });
    });
  },

  remove(name) {
    return inTurn(name, 'remove', async () => {
      const file = new File(folder, name);
      if (file.exists) file.delete();
    });
  },

  list: (prefix = '') =>
    attempt('list', prefix, async () =>
      files()
        .filter((file) => !isLeftover(file) && file.name.startsWith(prefix))
        .map((file) => file.name)
        .sort(),
    ),

  // In its turn, so that no file of a write under way is taken for a leftover.
  removeLeftovers: () =>
    inTurn('leftovers', 'remove', async () => {
      for (const file of files().filter(isLeftover)) file.delete();
    }),
};

function files(): (File | Directory)[] {
  return folder.exists ? folder.list() : [];
}

/** One change after the other: two writes of one name would share the file beside it, and the older could win. */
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
