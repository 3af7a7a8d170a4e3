import { isObject } from '@nembra/primitives';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { createStorage, inTime, readText, toStorageFileName } from './createStorage';

const READ_ATTEMPTS = 3;
/** Of files that are set aside, each perhaps with a whole vault. They go with the wallet or its password. */
export const DAMAGED_PREFIX = 'damaged-';
// The store's own slices lie beside the controllers' files, under names that begin with a small letter.
/** A file left when part of the stored state was lost. While it is there, the app starts with a word about that. */
export const MIGRATION_ERROR_HAPPENED = 'migrationErrorHappened';
/** What the file says: whether an update has failed, or a file was damaged. */
export const StateNotice = { NotMigrated: 'true', Damaged: 'damaged' } as const;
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

  const error = new DamagedStateError(`The file of ${controllerName} holds no state`);
  if (controllerName === 'KeyringController') {
    // The keys never begin anew. Their backup needs no room on the disk.
    await keepDamaged(controllerName, text).catch((failure) =>
      AppLogger.error(failure, 'A damaged vault was not copied'),
    );
    throw error;
  }
  await setAside(controllerName, text);
  AppLogger.error(error, `${controllerName} begins anew`);
  return {};
}

/** Keeps a state of which nothing can be made, so that its controller can begin anew, and leaves word for its owner. */
export async function setAside(controllerName: string, text: string): Promise<void> {
  await keepDamaged(controllerName, text);
  await fileStorage.write(MIGRATION_ERROR_HAPPENED, StateNotice.Damaged);
}

function keepDamaged(controllerName: string, text: string): Promise<void> {
  return fileStorage.write(`${DAMAGED_PREFIX}${toStorageFileName(persistKeyOf(controllerName))}`, text);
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
    return withoutGaps(state);
  } catch {
    return undefined;
  }
}

/**
 * A null in the place of a record counts as missing, for all who read it. Only the first two levels are looked at: a walk
 * through whole states would hold up the start.
 */
function withoutGaps(state: Record<string, unknown>): Record<string, unknown> {
  const properties = Object.entries(state).filter(([, value]) => value !== null);
  return Object.fromEntries(properties.map(([name, value]) => [name, withoutMissingRecords(value)]));
}

/** Beside records, a null is a missing one. Elsewhere it may say that there is none. */
function withoutMissingRecords(value: unknown): unknown {
  if (!isObject(value)) return value;
  const members = Object.values(value);
  const isGapped =
    members.includes(null) && members.some(isObject) && members.every((member) => typeof member === 'object');
  if (!isGapped) return value;
  if (Array.isArray(value)) return value.filter(isObject);
  return Object.fromEntries(Object.entries(value).filter(([, member]) => isObject(member)));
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
