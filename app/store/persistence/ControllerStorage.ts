import { isObject } from '@nembra/primitives';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { createStorage, inTime, readText, toStorageFileName } from './createStorage';

const READ_ATTEMPTS = 3;
/**
 * The prefix of copies of damaged files. They can contain a vault, so they are deleted when the wallet is erased or
 * its password changes.
 */
export const DAMAGED_PREFIX = 'damaged-';
/** A marker file for lost state. While it exists, the app tells the user at the start. */
export const MIGRATION_ERROR_HAPPENED = 'migrationErrorHappened';
/** The contents of the marker file: a migration has failed, or a file was damaged. */
export const StateNotice = { NotMigrated: 'true', Damaged: 'damaged' } as const;
// The store's own slices are in the same folder, but their names start with a lower-case letter.
const CONTROLLER_FILE = /^persist-([A-Z]\w*)$/;

export type AllPersistedState = {
  /** The stored states by controller. A controller without a file is absent. */
  backgroundState: Record<string, Record<string, unknown>>;
  /** Controllers whose file exists but could not be read. It must not be overwritten. */
  unresolvedControllerNames: Set<string>;
  /** Whether the vault's file was read but contains no valid state: it has to be restored from the backup. */
  isVaultDamaged: boolean;
};

class DamagedStateError extends Error {
  override readonly name = 'DamagedStateError';
}

export const persistKeyOf = (controllerName: string) => `persist:${controllerName}`;

/** The files of the controllers' states. Write errors are reported and thrown. */
export const ControllerStorage = { ...createStorage({ rethrowWriteErrors: true }), getAllPersistedState };

/** Reads all controllers' states. Throws only if the list of files can't be read. */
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

/** Reads a controller's state; undefined if there is no file. Throws if the file can't be read. */
export async function readPersistedState(controllerName: string): Promise<Record<string, unknown> | undefined> {
  const key = persistKeyOf(controllerName);
  const text = await insist(() => readText(key));
  if (text === undefined) return undefined;
  const state = parseRecord(text);
  if (state) return state;

  const error = new DamagedStateError(`The file of ${controllerName} holds no state`);
  if (controllerName === 'KeyringController') {
    // Never start with an empty vault. It is restored from its backup, even if this copy fails on a full disk.
    await keepDamaged(controllerName, text).catch((failure) =>
      AppLogger.error(failure, 'A damaged vault was not copied'),
    );
    throw error;
  }
  await setAside(controllerName, text);
  AppLogger.error(error, `${controllerName} begins anew`);
  return {};
}

/** Copies a damaged state, so that its controller can start with an empty one, and leaves a notice for the user. */
export async function setAside(controllerName: string, text: string): Promise<void> {
  await keepDamaged(controllerName, text);
  await fileStorage.write(MIGRATION_ERROR_HAPPENED, StateNotice.Damaged);
}

function keepDamaged(controllerName: string, text: string): Promise<void> {
  return fileStorage.write(`${DAMAGED_PREFIX}${toStorageFileName(persistKeyOf(controllerName))}`, text);
}

/** Deletes all copies of damaged files. They can contain a vault. */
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
 * Removes null where an object is expected, so that it counts as missing. Checks only two levels, to keep the start
 * fast.
 */
function withoutGaps(state: Record<string, unknown>): Record<string, unknown> {
  const properties = Object.entries(state).filter(([, value]) => value !== null);
  return Object.fromEntries(properties.map(([name, value]) => [name, withoutMissingRecords(value)]));
}

/** Removes null values from a collection of objects. In other places, null can be a valid value. */
function withoutMissingRecords(value: unknown): unknown {
  if (!isObject(value)) return value;
  const members = Object.values(value);
  const isGapped =
    members.includes(null) && members.some(isObject) && members.every((member) => typeof member === 'object');
  if (!isGapped) return value;
  if (Array.isArray(value)) return value.filter(isObject);
  return Object.fromEntries(Object.entries(value).filter(([, member]) => isObject(member)));
}

/** Repeats a failed read, because the disk can be busy at the start. */
export async function insist<Result>(read: () => Promise<Result>): Promise<Result> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await read();
    } catch (error) {
      if (attempt === READ_ATTEMPTS) throw error;
    }
  }
}
