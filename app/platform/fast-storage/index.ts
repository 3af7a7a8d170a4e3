/*
 * Supplies `createFastStorages` with an opener that wraps an MMKV instance in the FastStorage
 * contract. Each id has an instance of its own, so `clear` empties one storage and leaves the
 * others alone.
 */
import { createMMKV } from 'react-native-mmkv';
import { createFastStorages } from './createFastStorages';
import type { FastStorage } from './types';

export type { FastStorage } from './types';

export const { fastStorage, openFastStorage, clearNamedFastStorages } = createFastStorages(openInstance);

function openInstance(id: string): FastStorage {
  const values = createMMKV({ id });
  return {
    get: (key) => values.getString(key),
    set: (key, value) => values.set(key, value),
    remove: (key) => void values.remove(key),
    keys: () => values.getAllKeys(),
    clear: () => values.clearAll(),
  };
}
