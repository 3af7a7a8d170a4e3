import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { createStorage, inTime, readText, toFileName } from './createStorage';

const READ_ATTEMPTS = 3;
/** Of files that are set aside, each perhaps with a whole vault. They go with the wallet or its password. */
export const DAMAGED_PREFIX = 'damaged-';
// The store's own slices lie beside the controllers' files, under names that begin with a small letter.
const CONTROLLER_FILE = /^persist-([A-Z]\w*)$/;

export type AllPersistedState = {
  /** By controller. One that has never been written is absent. */
  backgroundState: Record<string, Record<string, unknown>>;
  /** There is a file, but what it holds is not known. It must not be written over. */
  unresolvedControllerNames: Set<string>;
  /** The file of the keys was read, but holds no state: only the backup can help. */
  isVaultDamaged: boolean;
};

class DamagedStateError extends Error {
  override readonly name = 'DamagedStateError';
}

export const persistKeyOf = (controllerName: string) => `persist:${controllerName}`;

/** The files in which the controllers keep their state. A write that fails is reported and thrown. */
export const ControllerStorage = { ...createStorage({ rethrowWriteErrors: true }), getAllPersistedState };

/** Reads every controller's state. Fails when not even the names of the files can be had. */
async function getAllPersistedState(): Promise<AllPersistedState> {
  const fileNames = await insist(() => inTime(fileStorage.list('persist-'), 'The list of persisted files'));
  const backgroundState: AllPersistedState['backgroundState'] = {};
  const unresolvedControllerNames = new Set<string>();
  let isVaultDamaged = false;
  const readInto = async (name: string) => {
    try {
      const state = await readPersistedState(name);
      if (!state) throw new Error('The file has gone since it was listed');
      backgroundState[name] = state;
    } catch (error) {
      AppLogger.error(error, `The state of ${name} could not be read`);
      unresolvedControllerNames.add(name);
      isVaultDamaged ||= error instanceof DamagedStateError;
    }
  };
  await Promise.all(fileNames.flatMap((fileName) => CONTROLLER_FILE.exec(fileName)?.[1] ?? []).map(readInto));
  return { backgroundState, unresolvedControllerNames, isVaultDamaged };
}

/** Reads one state; undefined when it has never been written. Fails when it is there but cannot be read. */
export async function readPersistedState(controllerName: string): Promise<Record<string, unknown> | undefined> {
  const key = persistKeyOf(controllerName);
  const text = await insist(() => readText(key));
  if (text === undefined) return undefined;
  const state = parseRecord(text);
  if (state) return state;

  // Read, but damaged: the text stays in another file, so that the controller can begin anew. The keys never do.
  await fileStorage.write(`${DAMAGED_PREFIX}${toFileName(key)}`, text);
  const error = new DamagedStateError(`The file of ${controllerName} holds no state`);
  if (controllerName === 'KeyringController') throw error;
  AppLogger.error(error, `${controllerName} begins anew`);
  return {};
}

/** Deletes the copies of damaged files. Any of them may hold a whole vault. */
export async function removeDamagedFiles(): Promise<void> {
  for (const name of await fileStorage.list(DAMAGED_PREFIX)) await fileStorage.remove(name);
}

function parseRecord(text: string): Record<string, unknown> | undefined {
  try {
    const value = JSON.parse(text);
    if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
    const { _persist, ...state } = value;
    return state;
  } catch {
    return undefined;
  }
}

/** A disk that is busy at start may answer the next time. */
export async function insist<Result>(read: () => Promise<Result>): Promise<Result> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await read();
    } catch (error) {
      if (attempt === READ_ATTEMPTS) throw error;
    }
  }
}
