import type { StateMetadata } from '@nembra/controller-host';
import type { EngineMessenger, EngineState } from '~/core/Engine/types';
import { appState } from '~/platform/app-state';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { persistKeyOf } from './ControllerStorage';
import { createPersistController, type PersistController } from './createPersistController';
import { toStorageFileName } from './createStorage';

type ControllerName = keyof EngineState;
type PersistedController = { state: object; metadata: StateMetadata<object> };

export type PersistenceOptions = {
  messenger: EngineMessenger;
  controllers: Record<string, PersistedController>;
  /** The states from which the controllers were built. */
  backgroundState: Record<string, object>;
  /** The controllers whose files were not read: nothing is written over them. */
  unresolvedControllerNames: ReadonlySet<string>;
};

let writers: ReadonlyMap<string, PersistController> | undefined;
let startWriting: ((name: string) => void) | undefined;
let followedNames: readonly ControllerName[] = [];

/** Writes each controller's state to its file after each change, until the returned function has ended it. */
export function startPersistence({
  messenger,
  controllers,
  backgroundState,
  unresolvedControllerNames,
}: PersistenceOptions): () => Promise<void> {
  const ownWriters = new Map<string, PersistController>();
  writers = ownWriters;
  followedNames = Object.keys(controllers) as ControllerName[];

  startWriting = (name) => {
    const write = createPersistController();
    ownWriters.set(name, write);
    const controller = controllers[name]!;
    let written = (backgroundState[name] ?? {}) as Record<string, unknown>;
    const properties = getPersistentProperties(controller);
    const writeChanges = () => {
      const state = controller.state as Record<string, unknown>;
      // Unchanged parts of a state keep their identity. A stored null was left out when it was read.
      if (properties.every(([property]) => Object.is(state[property] ?? null, written[property] ?? null))) return;
      written = Object.fromEntries(properties.map(([property]) => [property, state[property]]));
      write(
        Object.fromEntries(
          properties.map(([property, toStored]) => [property, toStored ? toStored(state[property]) : state[property]]),
        ),
        name,
      );
    };
    messenger.subscribe(`${name as ControllerName}:stateChange`, writeChanges);
    // A controller may have changed its state while it was built.
    writeChanges();
  };
  for (const name of followedNames) if (!unresolvedControllerNames.has(name)) startWriting(name);

  // The system may end an app in the background at any time.
  const stopListening = appState.subscribe((phase) => {
    if (phase === 'background') flushAll(ownWriters).catch(() => undefined);
  });

  return async () => {
    stopListening();
    await flushAll(ownWriters).catch((error) => AppLogger.error(error, 'Not all states could be persisted at the end'));
    for (const write of ownWriters.values()) write.retire();
    if (writers === ownWriters) writers = undefined;
  };
}

/**
 * Resolves once every change that the named controllers have made is on disk; without names, that of all. Fails when one
 * could not be written. Money must not leave before its record has come through here.
 */
export async function flushPersistence(...names: ControllerName[]): Promise<void> {
  if (!writers) throw new Error('Nothing is persisted while no Engine runs');
  if (names.length === 0) return flushAll(writers);
  const missing = names.find((name) => !writers?.has(name));
  if (missing) throw new Error(`The state of ${missing} cannot be persisted`);
  await flushAll(new Map(names.map((name) => [name, writers?.get(name) as PersistController])));
}

async function flushAll(flushed: ReadonlyMap<string, PersistController>): Promise<void> {
  await allOrFirstFailure([...flushed.values()].map((write) => write.flush()));
}

/** Waits for all, also after one has failed. */
async function allOrFirstFailure(tasks: Promise<void>[]): Promise<void> {
  const results = await Promise.allSettled(tasks);
  const failure = results.find((result) => result.status === 'rejected');
  if (failure) throw failure.reason;
}

/**
 * Gives up what a controller has stored, if that could not be read at the start, and stores its state from now on. For
 * whatever puts a new wallet, or none, in place of the old one.
 */
export async function replaceUnreadState(name: ControllerName): Promise<void> {
  const running = writers;
  if (!running || running.has(name)) return;
  await fileStorage.remove(toStorageFileName(persistKeyOf(name)));
  if (running === writers && !running.has(name)) startWriting?.(name);
}

/**
 * Leaves nothing on disk that is older than the present states, for a wallet that has been erased. A file that can neither
 * be read nor written goes, and its controller begins anew.
 */
export async function replaceStoredStates(): Promise<void> {
  await allOrFirstFailure(followedNames.map(replaceStoredState));
}

/** The same for one controller, whose old state must not come back. */
export async function replaceStoredState(name: ControllerName): Promise<void> {
  await replaceUnreadState(name);
  await flushPersistence(name).catch(() => fileStorage.remove(toStorageFileName(persistKeyOf(name))));
}

type PersistentProperty = [name: string, toStored?: (value: unknown) => unknown];

function getPersistentProperties({ metadata }: PersistedController): PersistentProperty[] {
  const flags = Object.entries(metadata as Record<string, { persist: boolean; toStored?: PersistentProperty[1] }>);
  return flags.filter(([, { persist }]) => persist).map(([property, { toStored }]) => [property, toStored]);
}
