/*
 * Keeps the stored texts in the 'files' folder of the simulated phone's disk. `read`, `write` and
 * `remove` check the name outside `attempt`, so a bad name keeps the error that `checkFileName`
 * throws, while a failure of the disk becomes a FileStorageError with the code 'failed'.
 */
import { diskFolder, simulatedPhone } from '~/platform/simulated-phone';
import { checkFileName } from './checkFileName';
import { type FileStorage, FileStorageError } from './types';

export { type FileStorage, FileStorageError, type FileStorageErrorCode } from './types';

const files = diskFolder('files');

export const fileStorage: FileStorage = {
  read: async (name) => {
    checkFileName(name);
    return attempt('read', () => files.read(name));
  },
  write: async (name, text) => {
    checkFileName(name);
    return attempt('write', () => files.write(name, text));
  },
  remove: async (name) => {
    checkFileName(name);
    return attempt('remove', () => files.remove(name));
  },
  list: async (prefix = '') => {
    const names = await attempt('list', () => files.names());
    return names.filter((name) => name.startsWith(prefix)).sort();
  },
  // The browser's database rolls back an unfinished write itself.
  removeLeftovers: async () => undefined,
};

async function attempt<T>(action: string, run: () => Promise<T>): Promise<T> {
  try {
    // Thrown inside the `try`, so that a simulated failure reaches callers in the same form as a
    // real one.
    if (simulatedPhone.settings.isFileStorageFailing) throw new Error('the disk fails');
    return await run();
  } catch (error) {
    throw new FileStorageError(`File storage could not ${action}: ${error}`, 'failed');
  }
}
