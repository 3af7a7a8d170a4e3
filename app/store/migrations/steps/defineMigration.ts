import { isRecord } from '@nembra/primitives';
import { AppLogger } from '~/util/logger';

/** A stored object. Its fields can be missing or have any type. */
export type Stored = Record<string, unknown>;

/** Migrates the whole stored state, or its promise, to the step's version. It never throws. */
export type Migration = (state: unknown) => Promise<unknown>;

export type StepContext = {
  root: Stored;
  /** The states of the controllers, by name. */
  bg: Stored;
  report(message: string): void;
};

/**
 * Makes a migration step. `change` can modify the given state or return a new one. Errors are reported, and the
 * partly changed state is used.
 */
export function defineMigration(
  version: number,
  change: (context: StepContext) => unknown,
  describeFailure = (error: unknown) => `Migration ${version} failed: ${error}`,
): Migration {
  return async (given) => {
    const state = await given;
    if (!ensureValidState(state, version)) return state;
    try {
      return (await change({ root: state, bg: state.engine.backgroundState, report })) ?? state;
    } catch (error) {
      report(describeFailure(error));
      return state;
    }
  };
}

/** Whether the controllers' states have a valid form. Reports the reason if not. */
export function ensureValidState(
  state: unknown,
  version: number,
): state is Stored & { engine: { backgroundState: Stored } } {
  const engine = isRecord(state) ? state.engine : undefined;
  const backgroundState = isRecord(engine) ? engine.backgroundState : undefined;
  if (!isRecord(state)) report(`Migration ${version}: Invalid root state: '${typeof state}'`);
  else if (!isRecord(engine)) report(`Migration ${version}: Invalid root engine state: '${typeof engine}'`);
  else if (!isRecord(backgroundState)) {
    report(`Migration ${version}: Invalid root engine backgroundState: '${typeof backgroundState}'`);
  }
  return isRecord(backgroundState);
}

export function report(message: string): void {
  AppLogger.error(new Error(message));
}

/** Reads the value at a path of fields; undefined if a field is missing. */
export function readPath(root: unknown, keys: readonly string[]): unknown {
  let value = root;
  for (const key of keys) {
    if (!isRecord(value) || !Object.hasOwn(value, key)) return undefined;
    value = value[key];
  }
  return value;
}

export function recordAt(root: unknown, ...keys: string[]): Stored | undefined {
  const value = readPath(root, keys);
  return isRecord(value) ? value : undefined;
}

/** The objects in a list or a record, with their keys. Other values are skipped. */
export function recordsOf(collection: unknown): [key: string, value: Stored][] {
  return Object.entries(Array.isArray(collection) || isRecord(collection) ? collection : {}).filter(
    (entry): entry is [string, Stored] => isRecord(entry[1]),
  );
}

export function removeFields(record: Stored | undefined, ...fields: string[]): void {
  for (const field of fields) delete record?.[field];
}

/** Renames a field, if it is set. */
export function renameField(record: Stored, from: string, to: string): void {
  if (!record[from]) return;
  record[to] = record[from];
  delete record[from];
}

/** Describes an object by its fields and their types only, for reports: values can be addresses or keys. */
export function toSafeJson(value: unknown): string | undefined {
  if (isRecord(value)) {
    return JSON.stringify(Object.fromEntries(Object.entries(value).map(([key, member]) => [key, typeof member])));
  }
  return JSON.stringify(Array.isArray(value) ? 'list' : typeof value === 'string' ? 'text' : value);
}
