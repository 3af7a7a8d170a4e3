import type { FastStorage } from './types';

export type { FastStorage } from './types';

const PREFIX = 'fast-storage/';

export const fastStorage: FastStorage = {
  get: (key) => localStorage.getItem(PREFIX + key) ?? undefined,
  set: (key, value) => localStorage.setItem(PREFIX + key, value),
  remove: (key) => localStorage.removeItem(PREFIX + key),
  keys: () =>
    Array.from(localStorage, (_, index) => localStorage.key(index) ?? '')
      .filter((key) => key.startsWith(PREFIX))
      .map((key) => key.slice(PREFIX.length)),
  clear() {
    for (const key of this.keys()) this.remove(key);
  },
};
