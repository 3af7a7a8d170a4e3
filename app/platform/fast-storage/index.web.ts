/*
 * Keeps all storages in the one localStorage of the browser, separated by a key prefix made from
 * the id.
 */
import { createFastStorages } from './createFastStorages';
import type { FastStorage } from './types';

export type { FastStorage } from './types';

export const { fastStorage, openFastStorage, clearNamedFastStorages } = createFastStorages(openInstance);

function openInstance(id: string): FastStorage {
  // The slash ends the id: without it, `named-a` would also match the keys of `named-ab`.
  const prefix = `${id}/`;
  const remove = (key: string) => localStorage.removeItem(prefix + key);
  const keys = () =>
    Array.from(localStorage, (_, index) => localStorage.key(index) ?? '')
      .filter((key) => key.startsWith(prefix))
      .map((key) => key.slice(prefix.length));
  return {
    get: (key) => localStorage.getItem(prefix + key) ?? undefined,
    set: (key, value) => localStorage.setItem(prefix + key, value),
    remove,
    keys,
    // `keys` returns a finished array, so removals cannot shift the indexes it reads.
    clear: () => keys().forEach(remove),
  };
}
