import { withTimeLimit } from '@nembra/controller-host';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { reportStorageWriteError } from './reportStorageWriteError';

const READ_TIMEOUT_MS = 3000;

export type PersistedTexts = {
  /** The stored text; undefined if there is none or it can't be read. Use `readText` to tell the two apart. */
  getItem(key: string): Promise<string | undefined>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
};

export type StorageOptions = {
  /** Reads from an older storage if there is no file. */
  readFallback?: (key: string) => Promise<string | null | undefined>;
  /** Whether write errors are thrown after they are reported. */
  rethrowWriteErrors?: boolean;
};

/** Creates a storage with a file for each key. */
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

/** The stored text; undefined if there is none. Throws if the file can't be read in time. */
export function readText(key: string): Promise<string | undefined> {
  return inTime(fileStorage.read(toStorageFileName(key)), `The file read of ${key}`);
}

export function toStorageFileName(key: string): string {
  return key.replaceAll(':', '-');
}

/** Throws if a task takes longer than the limit for reads. */
export async function inTime<Result>(task: Promise<Result>, name: string): Promise<Result> {
  return withTimeLimit(task, READ_TIMEOUT_MS, () => {
    throw new Error(`${name} took more than ${READ_TIMEOUT_MS} ms`);
  });
}
