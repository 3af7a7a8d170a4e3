import { createMMKV } from 'react-native-mmkv';
import type { FastStorage } from './types';

export type { FastStorage } from './types';

const values = createMMKV({ id: 'fast-storage' });

export const fastStorage: FastStorage = {
  get: (key) => values.getString(key),
  set: (key, value) => values.set(key, value),
  remove: (key) => void values.remove(key),
  keys: () => values.getAllKeys(),
  clear: () => values.clearAll(),
};
