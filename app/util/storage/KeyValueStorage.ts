import { fastStorage } from '~/platform/fast-storage';

/** Stores the app's small values as strings. They are not encrypted, so never store a secret here. */
export const KeyValueStorage = {
  getItem: async (key: string): Promise<string | undefined> => fastStorage.get(key),
  getItemSync: (key: string): string | undefined => fastStorage.get(key),
  setItemSync: (key: string, value: string): void => fastStorage.set(key, value),
  setItem: async (key: string, value: string): Promise<void> => fastStorage.set(key, value),
  removeItem: async (key: string): Promise<void> => fastStorage.remove(key),
};
