import { mapStorageTypeToIds, STORAGE_IDS, STORAGE_TYPES } from '~/constants/notifications';
import { fastStorage, openFastStorage } from '~/platform/fast-storage';

/** Storage for small values about notifications. It is cleared when the wallet is erased. */
export const notificationStorage = openFastStorage(STORAGE_IDS.NOTIFICATIONS);

type Stored = string | number | boolean | object | undefined;

/** Reads and writes each key with the type that is defined for it. */
export const qxStorage = {
  getLocal(key: string): Stored {
    if (!key) return undefined;
    const text = notificationStorage.get(key);
    switch (mapStorageTypeToIds(key)) {
      case STORAGE_TYPES.OBJECT:
        return JSON.parse(text || '{}');
      case STORAGE_TYPES.NUMBER:
        return text === undefined ? undefined : Number(text);
      case STORAGE_TYPES.BOOLEAN:
        return text === undefined ? undefined : text === 'true';
      default:
        return text;
    }
  },
  saveLocal(key: string, value: NonNullable<Stored>): void {
    if (!key) return;
    const isJson = typeof value === 'object' || mapStorageTypeToIds(key) === STORAGE_TYPES.OBJECT;
    notificationStorage.set(key, isJson ? JSON.stringify(value) : String(value));
  },
  /** Clears the app's own storage too: call this only to erase the wallet. */
  clearAllStorages(): void {
    notificationStorage.clear();
    fastStorage.clear();
  },
};
