/*
 * Stores the texts of all folders in one IndexedDB object store, under keys made of folder and
 * name. Each operation runs in a transaction of its own, on a connection that is opened at the
 * first use and then shared.
 */
import type { DiskFolder } from './types';

let disk: Promise<IDBDatabase> | undefined;

export function diskFolder(folder: string): DiskFolder {
  const keyOf = (name: string) => [folder, name];
  return {
    read: (name) => run('readonly', (texts) => texts.get(keyOf(name))),
    write: async (name, text) => void (await run('readwrite', (texts) => texts.put(text, keyOf(name)))),
    remove: (name) => run('readwrite', (texts) => texts.delete(keyOf(name))),
    names: async () => {
      // IndexedDB sorts a shorter array before its extensions, and arrays after strings. So the
      // range from ['preferences'] to ['preferences', []] holds each ['preferences', name], but no
      // key of another folder.
      const keys = await run('readonly', (texts) => texts.getAllKeys(IDBKeyRange.bound([folder], [folder, []])));
      return keys.map((key) => (key as string[])[1] ?? '');
    },
  };
}

async function run<T>(mode: IDBTransactionMode, action: (texts: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  // Keeps the promise rather than the database, so that calls made while it is still opening share
  // one connection.
  disk ??= openDisk();
  const transaction = (await disk).transaction('texts', mode);
  return new Promise((resolve, reject) => {
    // Make the request without awaiting anything first: a transaction without requests completes
    // by itself and then accepts no more.
    const request = action(transaction.objectStore('texts'));
    // Wait for the transaction to complete: after the request alone, the write could still be rolled back.
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

function openDisk(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('phone-disk', 1);
    // Runs only when the browser has no database of this version yet. The store has no key path,
    // so `put` must be given the key.
    request.onupgradeneeded = () => request.result.createObjectStore('texts');
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
