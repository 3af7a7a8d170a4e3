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
  /** The states with which the controllers were created. */
  backgroundState: Record<string, object>;
  /** Controllers whose files could not be read, and must not be overwritten. */
  unresolvedControllerNames: ReadonlySet<string>;
};

let writers: ReadonlyMap<string, PersistController> | undefined;
let startWriting: ((name: string) => void) | undefined;
let followedNames: readonly ControllerName[] = [];

/** Saves each controller's state after every change. Returns a function that stops it. */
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
      // Skip the write if all properties are the same objects. A stored null was removed when it was read, so treat
      // both alike.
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
    // Write now, because a controller can have changed its state during its creation.
    writeChanges();
  };
  for (const name of followedNames) if (!unresolvedControllerNames.has(name)) startWriting(name);

  // Save at once, because the system can end an app in the background at any time.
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
 * Resolves once all changes of the named controllers, or of all, are on disk; rejects if one can't be written. Call
 * it before money is sent, so that its record can't be lost.
 */
export async function flushPersistence(...names: ControllerName[]): Promise<void> {
  if (!writers) throw new Error('Nothing is persisted while no Engine runs');
  if (names.length === 0) return flushAll(writers);
  const missing = names.find((name) => !writers?.has(name));
  if (missing) throw new Error(`The state of ${missing} cannot be persisted`);
  await flushAll(new Map(names.map((name) => [name, writers?.get(name) as PersistController])));
}

/** Runs a task, and writes a controller's state only after it, however long it takes. */
export async function persistAfter(task: () => Promise<void>, name: ControllerName): Promise<void> {
  const running = task();
  writers?.get(name)?.waitFor(running);
  await running;
}

async function flushAll(flushed: ReadonlyMap<string, PersistController>): Promise<void> {
  await allOrFirstFailure([...flushed.values()].map((write) => write.flush()));
}

/** Waits for all tasks, then throws the first error. */
async function allOrFirstFailure(tasks: Promise<void>[]): Promise<void> {
  const results = await Promise.allSettled(tasks);
  const failure = results.find((result) => result.status === 'rejected');
  if (failure) throw failure.reason;
}

/**
 * Allows to overwrite a controller's file that could not be read at the start. Call it when the old wallet is
 * replaced or erased.
 */
export async function replaceUnreadState(name: ControllerName): Promise<void> {
  const running = writers;
  if (!running || running.has(name)) return;
  await fileStorage.remove(toStorageFileName(persistKeyOf(name)));
  if (running === writers && !running.has(name)) startWriting?.(name);
}

/**
 * Replaces all stored states with the present ones after the wallet was erased. A file that can't be written is
 * removed.
 */
export async function replaceStoredStates(): Promise<void> {
  await allOrFirstFailure(followedNames.map(replaceStoredState));
}

/** Replaces the stored state of one controller, so that the old one can't return. */
export async function replaceStoredState(name: ControllerName): Promise<void> {
  await replaceUnreadState(name);
  await flushPersistence(name).catch(() => fileStorage.remove(toStorageFileName(persistKeyOf(name))));
}

type PersistentProperty = [name: string, toStored?: (value: unknown) => unknown];

function getPersistentProperties({ metadata }: PersistedController): PersistentProperty[] {
  const flags = Object.entries(metadata as Record<string, { persist: boolean; toStored?: PersistentProperty[1] }>);
  return flags.filter(([, { persist }]) => persist).map(([property, { toStored }]) => [property, toStored]);
}
