import type { FastStorage, FastStorages } from './types';

// The phone cannot list its storages. So the app's own storage records the name of each one that has been written to.
const NOTE = 'named-storage/';

export function createFastStorages(openInstance: (id: string) => FastStorage): FastStorages {
  const fastStorage = openInstance('fast-storage');

  function openNamed(name: string): FastStorage {
    // On the phone, the name is used as a file name.
    if (!/^\w[\w-]{0,63}$/.test(name)) throw new Error(`Not a name for a fast storage: ${JSON.stringify(name)}`);
    return openInstance(`named-${name}`);
  }

  return {
    fastStorage,
    openFastStorage(name) {
      const instance = openNamed(name);
      return {
        ...instance,
        set(key, value) {
          if (!fastStorage.get(NOTE + name)) fastStorage.set(NOTE + name, 'written');
          instance.set(key, value);
        },
      };
    },
    clearNamedFastStorages() {
      for (const note of fastStorage.keys()) {
        if (!note.startsWith(NOTE)) continue;
        openNamed(note.slice(NOTE.length)).clear();
        fastStorage.remove(note);
      }
    },
  };
}
