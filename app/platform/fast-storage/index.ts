import { createMMKV } from 'react-native-mmkv';
import { checkInstanceName } from './checkInstanceName';
import type { FastStorage } from './types';

export type { FastStorage } from './types';

/** The app's own instance. */
export const fastStorage = openFastStorage('fast-storage');

/** An instance whose keys are its own. The same name gives the same values. */
export function openFastStorage(name: string): FastStorage {
  checkInstanceName(name);
  const values = createMMKV({ id: name });
  return {
    get: (key) => values.getString(key),
    set: (key, value) => values.set(key, value),
    remove: (key) => void values.remove(key),
    keys: () => values.getAllKeys(),
    clear: () => values.clearAll(),
  };
}
