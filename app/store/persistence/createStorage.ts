import { withTimeLimit } from '@nembra/controller-host';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { reportStorageWriteError } from './reportStorageWriteError';

const READ_TIMEOUT_MS = 3000;

export type PersistedTexts = {
  /** The stored text. Absent also when it could not be read: where that matters, use `readText`. */
  getItem(key: string): Promise<string | undefined>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
};

export type StorageOptions = {
  /** An older place in which to look for what the files do not have. */
  readFallback?: (key: string) => Promise<string | null | undefined>;
  /** Fail when a write fails, instead of only reporting it. */
  rethrowWriteErrors?: boolean;
};

/** Texts in files, one for each key. */
export function createStorage({ readFallback, rethrowWriteErrors = false }: StorageOptions = {}): PersistedTexts {
  return {
    async getItem(key) {
      const text = await readText(key).catch((error) => AppLogger.error(error, `Failed to get item for ${key}`));
      if (text || !readFallback) return text || undefined;
      try {
        return (await inTime(readFallback(key), `The older storage's read of ${key}`)) || undefined;
      } catch (error) {
        AppLogger.error(error, 'Failed to run migration');
        throw new Error('Failed async storage storage fetch.');
      }
    },

    async setItem(key, value) {
      try {
        await fileStorage.write(toStorageFileName(key), value);
      } catch (error) {
        reportStorageWriteError(error, { message: `Failed to set item for ${key}`, key, source: 'persist_storage' });
        if (rethrowWriteErrors) throw error;
      }
    },

    async removeItem(key) {
      try {
        await fileStorage.remove(toStorageFileName(key));
      } catch (error) {
        AppLogger.error(error, `Failed to remove item for ${key}`);
      }
    },
  };
}

/** The stored text, or undefined when there is none. Fails when the file cannot be read in time. */
export function readText(key: string): Promise<string | undefined> {
  return inTime(fileStorage.read(toStorageFileName(key)), `The file read of ${key}`);
}

export function toStorageFileName(key: string): string {
  return key.replaceAll(':', '-');
}

/** Gives up on what takes longer than a read may. */
export async function inTime<Result>(task: Promise<Result>, name: string): Promise<Result> {
  return withTimeLimit(task, READ_TIMEOUT_MS, () => {
    throw new Error(`${name} took more than ${READ_TIMEOUT_MS} ms`);
  });
}
