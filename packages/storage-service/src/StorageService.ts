/*
 * Puts one adapter behind an interface that takes an owner with each key. The three methods, which
 * are also registered as actions on the messenger, turn owner and key into one storage key and
 * hand it to the adapter, whose promise they return as it is. The service itself holds no values.
 */
import type { ActionsOf, Messenger } from '@nembra/controller-host';

export const SERVICE_NAME = 'StorageService';
// Part of the file names on users' phones: never change it.
export const STORAGE_KEY_PREFIX = 'storageService:';

export type StorageAdapter = {
  getItem(key: string): Promise<string | undefined>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
};

export type StorageServiceActions = ActionsOf<
  typeof SERVICE_NAME,
  StorageService,
  'getItem' | 'setItem' | 'removeItem'
>;
export type StorageServiceMessenger = Messenger<typeof SERVICE_NAME, StorageServiceActions>;

/** Stores strings that are too large for a controller's state, in a separate namespace for each owner. */
export class StorageService {
  readonly #storage: StorageAdapter;

  constructor({ messenger, storage }: { messenger: StorageServiceMessenger; storage: StorageAdapter }) {
    this.#storage = storage;
    messenger.registerMethodActionHandlers(this, ['getItem', 'setItem', 'removeItem']);
  }

  getItem(owner: string, key: string): Promise<string | undefined> {
    return this.#storage.getItem(toStorageKey(owner, key));
  }

  setItem(owner: string, key: string, value: string): Promise<void> {
    return this.#storage.setItem(toStorageKey(owner, key), value);
  }

  removeItem(owner: string, key: string): Promise<void> {
    return this.#storage.removeItem(toStorageKey(owner, key));
  }
}

/**
 * Reads, writes and removals must all build their key here, or they would miss each other's
 * entries: owner "A" and key "b" give "storageService:A:b".
 */
function toStorageKey(owner: string, key: string): string {
  return `${STORAGE_KEY_PREFIX}${owner}:${key}`;
}
