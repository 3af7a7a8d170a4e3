import { isRecord } from '@nembra/primitives';
import { AppLogger } from '~/util/logger';

/** Anything with named fields that lies on a phone. Nothing about them is certain. */
export type Stored = Record<string, unknown>;

/** Takes the whole stored state, or its promise, to the version of the step. It never fails. */
export type Migration = (state: unknown) => Promise<unknown>;

export type StepContext = {
  root: Stored;
  /** The states of the controllers, by name. */
  bg: Stored;
  report(message: string): void;
};

/**
 * Makes a step of a change, which may change the state that it is given or return another one. What it throws is reported,
 * and the state goes on as far as it came.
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

/** Tells whether the states of the controllers can be read; reports what is in the way. */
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

/** What is at a path of fields, if all of the way is there. */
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

/** The records of a list or a record, with their keys. Whatever else lies between them is passed over. */
export function recordsOf(collection: unknown): [key: string, value: Stored][] {
  return Object.entries(Array.isArray(collection) || isRecord(collection) ? collection : {}).filter(
    (entry): entry is [string, Stored] => isRecord(entry[1]),
  );
}

export function removeFields(record: Stored | undefined, ...fields: string[]): void {
  for (const field of fields) delete record?.[field];
}

/** Gives a field that is set its new name. */
export function renameField(record: Stored, from: string, to: string): void {
  if (!record[from]) return;
  record[to] = record[from];
  delete record[from];
}

/** Shows of a record only its fields and their types: a report leaves the phone, and a value may be an address or a key. */
export function toSafeJson(value: unknown): string | undefined {
  if (isRecord(value)) {
    return JSON.stringify(Object.fromEntries(Object.entries(value).map(([key, member]) => [key, typeof member])));
  }
  return JSON.stringify(Array.isArray(value) ? 'list' : typeof value === 'string' ? 'text' : value);
}
