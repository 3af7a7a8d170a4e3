import { fastStorage } from '~/platform/fast-storage';
import { KeyValueStorage } from './KeyValueStorage';

/** A part of the key-value storage whose keys all begin with the prefix. */
export class KVStore {
  constructor(readonly prefix: string) {}

  getKey(key: string): string {
    return this.prefix + key;
  }

  get(key: string): Promise<string | undefined> {
    return KeyValueStorage.getItem(this.getKey(key));
  }

  set(key: string, value: string): Promise<void> {
    return KeyValueStorage.setItem(this.getKey(key), value);
  }

  delete(key: string): Promise<void> {
    return KeyValueStorage.removeItem(this.getKey(key));
  }

  clear(): void {
    for (const key of fastStorage.keys()) if (key.startsWith(this.prefix)) fastStorage.remove(key);
  }
}
