/*
 * Sets up the storage service over the app's own persistence layer. The options carry the adapter,
 * and init spreads them next to the messenger.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { type StorageAdapter, StorageService, type StorageServiceMessenger } from '@nembra/storage-service';
import { createStorage } from '~/store/persistence';

type StorageServiceOptions = { storage: StorageAdapter };

export const storageService = {
  name: 'StorageService',
  getMessenger: (parent: RootMessenger): StorageServiceMessenger =>
    new Messenger({ namespace: 'StorageService', parent }),
  getInstanceOptions: getStorageServiceInstanceOptions,
  init: ({ messenger, options }: { messenger: StorageServiceMessenger; options: StorageServiceOptions }) =>
    new StorageService({ messenger, ...options }),
} as const;

/**
 * One adapter is created when the module loads and is shared by every set of options. Write errors
 * are rethrown so that callers of the service learn that their data was not saved.
 */
export const mobileStorageAdapter: StorageAdapter = createStorage({ rethrowWriteErrors: true });

export function getStorageServiceInstanceOptions(): StorageServiceOptions {
  return { storage: mobileStorageAdapter };
}
