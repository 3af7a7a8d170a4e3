import { Mutex } from '@nembra/controller-host';
import { isObject } from '@nembra/primitives';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { crypto, DecryptionError } from '~/platform/crypto';
import { fileStorage } from '~/platform/file-storage';
import { secureStorage } from '~/platform/secure-storage';

/** Stores JSON values. A write is on disk when its promise resolves. */
export type SecretStore = {
  getItem<Value>(key: string): Promise<Value | undefined>;
  setItem(key: string, value: unknown): Promise<void>;
  removeItem(key: string): Promise<void>;
  getKeys(): Promise<string[]>;
  getEntries<Value>(): Promise<[key: string, value: Value][]>;
  /** Deletes the file and its key. Anything that is written through this store later is dropped. */
  erase(): Promise<void>;
};

const IV_BYTES = 12;

/**
 * Opens the encrypted file with a channel's keys and sessions. The phone keeps the file's key. Open each name once;
 * after `erase` it can be opened again.
 */
export function openSecretStore(name: string): SecretStore {
  const fileName = `remote-${name}`;
  const turns = new Mutex();
  let opening: Promise<Map<string, unknown>> | undefined;
  let writing: Promise<void> | undefined;
  let isErased = false;

  // A storage that fails temporarily must not look like an empty one, or the next write would erase everything.
  const open = (): Promise<Map<string, unknown>> => {
    opening ??= readAll(fileName).catch((error) => {
      opening = undefined;
      throw error;
    });
    return opening;
  };

  /** Changes that arrive during a write are written together by the next one. */
  const write = (): Promise<void> => {
    const ready =
      writing ??
      turns.run(async () => {
        writing = undefined;
        if (!isErased) await writeAll(fileName, await open());
      });
    writing = ready;
    return ready;
  };

  return {
    getItem: async <Value>(key: string) => copy((await open()).get(key)) as Value | undefined,
    async setItem(key, value) {
      (await open()).set(key, copy(value));
      await write();
    },
    async removeItem(key) {
      if ((await open()).delete(key)) await write();
    },
    getKeys: async () => [...(await open()).keys()],
    getEntries: async <Value>() => [...(await open())].map(([key, value]) => [key, copy(value)] as [string, Value]),
    async erase() {
      isErased = true;
      opening = Promise.resolve(new Map());
      await turns.run(async () => {
        await secureStorage.remove(fileName);
        await fileStorage.remove(fileName);
      });
    },
  };
}

async function readAll(name: string): Promise<Map<string, unknown>> {
  const [file, key] = await Promise.all([fileStorage.read(name), secureStorage.read(name)]);
  // The file and its key are useless without each other.
  if (!file || !key) return new Map();
  try {
    const bytes = hexToBytes(file);
    const text = await crypto.decryptAesGcm({
      key: hexToBytes(key),
      iv: bytes.subarray(0, IV_BYTES),
      data: bytes.subarray(IV_BYTES),
    });
    const values: unknown = JSON.parse(new TextDecoder().decode(text));
    return new Map(isObject(values) ? Object.entries(values) : []);
  } catch (error) {
    if (error instanceof DecryptionError || error instanceof SyntaxError) return new Map();
    throw error;
  }
}

async function writeAll(name: string, values: Map<string, unknown>): Promise<void> {
  let key = await secureStorage.read(name);
  if (!key) {
    key = bytesToHex(crypto.randomBytes(32));
    await secureStorage.write(name, key);
  }
  const iv = crypto.randomBytes(IV_BYTES);
  const data = utf8ToBytes(JSON.stringify(Object.fromEntries(values)));
  const encrypted = await crypto.encryptAesGcm({ key: hexToBytes(key), iv, data });
  await fileStorage.write(name, bytesToHex(iv) + bytesToHex(encrypted));
}

const copy = <Value>(value: Value): Value => (value === undefined ? value : JSON.parse(JSON.stringify(value)));
