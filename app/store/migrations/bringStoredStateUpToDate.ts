import { isRecord, tryParseJson } from '@nembra/primitives';
import { openFastStorage } from '~/platform/fast-storage';
import { fileStorage } from '~/platform/file-storage';
import { olderStorage } from '~/platform/older-storage';
import { AppLogger } from '~/util/logger';
import {
  ControllerStorage,
  createStorage,
  DAMAGED_PREFIX,
  insist,
  MIGRATION_ERROR_HAPPENED,
  persistKeyOf,
  readPersistedState,
  readText,
  StateNotice,
  toStorageFileName,
} from '../persistence';
import { version } from './version';

/** The file with the complete result of a migration. It stays until all other files have been written from it. */
const RESULT = 'migration-result';
const ROOT = 'root';
const ROOT_FILE = toStorageFileName(persistKeyOf(ROOT));

type Stored = Record<string, unknown>;
/** The new text of each changed file; null for a file to be removed. */
type Files = Record<string, string | null>;

/**
 * Migrates the stored state of an older version, before anything else reads it. State without a version is not
 * migrated, because the first steps would damage it: only its vault is saved. Throws when something can't be read or
 * written. Then nothing is lost, and the next attempt continues from there.
 */
export async function bringStoredStateUpToDate(): Promise<void> {
  const begun = await insist(() => readText(RESULT));
  if (begun !== undefined) {
    const result = tryParseJson(begun);
    if (isRecord(result)) {
      // An older app version with fewer steps can have written this result, so migrate it further.
      await spread(result as Files);
    } else {
      // The original files still exist: migrate them again.
      AppLogger.error(new Error('The result of a migration is damaged, and is made anew'));
      await fileStorage.remove(RESULT);
    }
  }
  const text = await readRootText();
  const root = parseRoot(text);
  const from = isRecord(root?._persist) ? root._persist.version : undefined;
  if (text && typeof from !== 'number') return saveVaultOf(text);
  if (!root || typeof from !== 'number' || from >= version) return;

  AppLogger.log(`The stored state is of version ${from}`);
  const files = await migrate(root, from);
  await fileStorage.write(RESULT, JSON.stringify(files));
  await spread(files);
}

/** Parses the root. The first versions stored each slice as a separate text within it. */
function parseRoot(text = ''): Stored | undefined {
  const root = tryParseJson(text);
  if (!isRecord(root)) return undefined;
  const slices = Object.entries(root).map(([name, slice]) => [
    name,
    typeof slice === 'string' ? tryParseJson(slice) : slice,
  ]);
  return Object.fromEntries(slices);
}

async function readRootText(): Promise<string | undefined> {
  const key = persistKeyOf(ROOT);
  try {
    return (await insist(() => readText(key))) ?? (await readOlderRoot(key));
  } catch (error) {
    // The version is also stored in another file. Don't start an older install whose root can't be read.
    const metadata = await readPersistedState('AppMetadataController');
    if (metadata?.currentMigrationVersion !== version) throw error;
    return undefined;
  }
}

/**
 * Reads the root from the storage of the first versions, which used no files. If any file exists, that storage is
 * only a remainder.
 */
async function readOlderRoot(key: string): Promise<string | undefined> {
  const names = await fileStorage.list('persist-');
  return names.length > 0 ? undefined : createStorage({ readFallback: olderStorage.read }).getItem(key);
}

/**
 * Saves the vault out of a damaged root, or one without a version: it can be the only copy of an older install's
 * keys.
 */
async function saveVaultOf(text: string): Promise<void> {
  const keysFile = fileOf('KeyringController');
  const vault = (await fileStorage.list(keysFile)).length > 0 ? undefined : findVault(text);
  if (vault === undefined) return;
  AppLogger.error(new Error('The stored state is damaged, and starts anew with its vault'));
  const files = startAnewWithVault(text, { KeyringController: { vault } });
  await fileStorage.write(RESULT, JSON.stringify(files));
  await spread(files);
}

/** How deep texts can be nested in texts, as in the first versions. */
const DEEPEST = 4;

function findVault(text: string): string | undefined {
  let layer = text;
  for (let depth = 0; depth < DEEPEST; depth++) {
    const [, written = ''] = /"vault":("(?:[^"\\]|\\.)*")/.exec(layer) ?? [];
    const vault = tryParseJson(written);
    if (typeof vault === 'string' && isRecord(tryParseJson(vault))) return vault;
    layer = layer.replace(/\\(["\\])/g, '$1');
  }
  return undefined;
}

async function migrate(root: Stored, from: number): Promise<Files> {
  const { backgroundState, unresolvedControllerNames, isVaultDamaged } = await ControllerStorage.getAllPersistedState();
  // A damaged vault has a backup, so it doesn't stop the migration. Other unreadable files do: the next attempt may
  // read them.
  if (isVaultDamaged) unresolvedControllerNames.delete('KeyringController');
  if (unresolvedControllerNames.size > 0) throw new Error(`Not read: ${[...unresolvedControllerNames].join(', ')}`);

  const { _persist, engine, ...slices } = root;
  const inRoot = isRecord(engine) && isRecord(engine.backgroundState) ? engine.backgroundState : {};
  const before = JSON.stringify({ ...slices, engine: { backgroundState: { ...inRoot, ...backgroundState } } });
  try {
    const { engine: changed, ...rest } = await runSteps(JSON.parse(before), from);
    const controllers = changed.backgroundState;
    if (vaultOf(controllers) !== vaultOf({ ...inRoot, ...backgroundState })) throw new Error('The vault has changed');
    const removed = Object.keys(backgroundState).filter((name) => !Object.hasOwn(controllers, name));
    const texts = Object.entries(controllers).map(([name, state]) => [name, JSON.stringify(state)] as const);
    const written = texts.filter(([name, text]) => text !== JSON.stringify(backgroundState[name]));
    return {
      ...Object.fromEntries(removed.map((name) => [fileOf(name), null])),
      ...Object.fromEntries(written.map(([name, text]) => [fileOf(name), text])),
      [ROOT_FILE]: writeRoot(rest),
    };
  } catch (error) {
    AppLogger.error(error, `The state of version ${from} could not be migrated`);
    return startAnewWithVault(before, { ...inRoot, ...backgroundState });
  }
}

type Whole = Stored & { engine: { backgroundState: Stored } };

async function runSteps(state: Whole, from: number): Promise<Whole> {
  const { migrations } = await import('./steps');
  let migrated: unknown = state;
  for (const migration of migrations.slice(from + 1)) migrated = await migration(migrated);
  return migrated as Whole;
}

/**
 * Starts again with the vault only, which can't be recreated. The rest is kept in a separate file until the wallet is
 * erased or its password changes.
 */
function startAnewWithVault(before: string, controllers: Stored): Files {
  const vault = vaultOf(controllers);
  return {
    ...Object.fromEntries(Object.keys(controllers).map((name) => [fileOf(name), null])),
    ...(vault !== undefined && { [fileOf('KeyringController')]: JSON.stringify({ vault }) }),
    [`${DAMAGED_PREFIX}before-migration`]: before,
    [MIGRATION_ERROR_HAPPENED]: StateNotice.NotMigrated,
    [ROOT_FILE]: writeRoot({}),
  };
}

const fileOf = (controllerName: string) => toStorageFileName(persistKeyOf(controllerName));
const writeRoot = (slices: Stored) => JSON.stringify({ ...slices, _persist: { version } });
const vaultOf = ({ KeyringController: keys }: Stored) => (isRecord(keys) ? keys.vault : undefined);

/**
 * Writes all files of a result, also again after an interruption. Then removes the result and the data in older
 * places.
 */
async function spread(files: Files): Promise<void> {
  for (const [name, text] of Object.entries(files)) {
    if (text === null) await fileStorage.remove(name);
    else await fileStorage.write(name, text);
  }
  const { isKeyOfState, LEGACY_ATTRIBUTION } = await import('./steps');
  for (const key of await olderStorage.keys()) if (isKeyOfState(key)) await olderStorage.remove(key);
  openFastStorage(LEGACY_ATTRIBUTION.instance).remove(LEGACY_ATTRIBUTION.key);
  await fileStorage.remove(RESULT);
}
