import { withTimeLimit } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { openTable } from '~/util/tables';
import { getOriginProvenance, removeOriginProvenance } from './originProvenance';
import type { RemoteConnection } from './tables';
import type { RemoteTransport } from './transports';

/** After this time the start stops waiting for a channel, which continues to start in the background. */
const START_LIMIT_MS = 10_000;

export type ListedConnection = RemoteConnection & { channel: string; transport: RemoteTransport };

const channels = openTable('remote', 'channels');
const NONE: readonly ListedConnection[] = Object.freeze([]);
const listeners = new Set<() => void>();

let starting: Promise<void> | undefined;
let listed: readonly ListedConnection[] | undefined;
let watched: typeof EngineHolder.controllerMessenger | undefined;
let holders = new Set<string>();

/** All connected apps and pages on other devices or in other apps, for every transport. */
export const RemoteConnections = {
  /** Can be called at every login. Never fails; a channel that fails does not stop the others. */
  startSDKServicesInitialization(): Promise<void> {
    watchPermissions();
    const start = Promise.all(
      channels.names().map((name) =>
        guard(`The channel ${name} did not start`, async () => {
          await withTimeLimit(Promise.resolve(channels.find(name)?.start()), START_LIMIT_MS, () => undefined);
        }),
      ),
    ).then(connectionsChanged);
    starting = start;
    return start;
  },

  /** Call this before a link is handled. Starts the channels if they have not been started. */
  waitForSDKServicesInitialization(): Promise<void> {
    return starting ?? RemoteConnections.startSDKServicesInitialization();
  },

  /** Returns the same list until something has changed. */
  list(): readonly ListedConnection[] {
    listed ??= readAll();
    return listed;
  },

  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },

  /** Ends the connection here at once. Notifying the other side comes second, and may fail. */
  async disconnect({ channel, id }: Pick<ListedConnection, 'channel' | 'id'>): Promise<void> {
    const connection = readAll().find((other) => other.channel === channel && other.id === id);
    if (!connection) return;
    const { subject } = connection;
    if (!isShared(connection)) revokePermissions(subject);
    try {
      await channels.find(channel)?.disconnect(id);
    } finally {
      connectionsChanged();
      // If the app is closed now, the connection must not be back at the next start.
      await guard('The end of a connection was not written down', () => flushPersistence('PermissionController'));
    }
  },

  /** Called when the wallet is erased. */
  async reset(): Promise<void> {
    starting = undefined;
    await Promise.all(
      channels
        .names()
        .map((name) => guard(`The channel ${name} was not erased`, async () => channels.find(name)?.reset())),
    );
    connectionsChanged();
  },

  /** Whether a connection of another channel uses this subject for its permission. */
  isTakenByOther({ transport, subject }: { transport: RemoteTransport; subject: string }): boolean {
    const stamped = getOriginProvenance(subject);
    return (
      (stamped !== undefined && stamped.transport !== transport) ||
      readAll().some((other) => other.subject === subject && other.transport !== transport)
    );
  },
};

/** Channels must call this whenever their list has changed. */
export function connectionsChanged(): void {
  listed = undefined;
  for (const listener of listeners) listener();
}

/** Revokes all permissions of a connection that has ended, unless another one uses the same subject. */
export function revokePermissions(subject: string): void {
  const { PermissionController } = EngineHolder.context;
  holders.delete(subject);
  removeOriginProvenance(subject);
  if (PermissionController.hasPermissions(subject)) PermissionController.revokeAllPermissions(subject);
}

function readAll(): readonly ListedConnection[] {
  const all = channels.names().flatMap((channel) => {
    try {
      const entry = channels.find(channel);
      return entry?.list().map((connection) => ({ ...connection, channel, transport: entry.transport })) ?? [];
    } catch (error) {
      AppLogger.error(error, `The connections of ${channel} could not be listed`);
      return [];
    }
  });
  return all.length > 0 ? all : NONE;
}

const isShared = ({ channel, id, subject }: ListedConnection): boolean =>
  readAll().some((other) => other.subject === subject && !(other.channel === channel && other.id === id));

/** Ends connections that have lost their permission elsewhere, for example with their last account. */
function watchPermissions(): void {
  const { controllerMessenger, context } = EngineHolder;
  if (watched === controllerMessenger) return;
  watched = controllerMessenger;
  holders = new Set(context.PermissionController.getSubjectNames());
  controllerMessenger.subscribe('PermissionController:stateChange', ({ subjects }) => {
    const lost = [...holders].filter((subject) => !Object.hasOwn(subjects, subject));
    holders = new Set(Object.keys(subjects));
    if (lost.length === 0) return;
    for (const { channel, id, subject } of readAll()) {
      if (!lost.includes(subject)) continue;
      guard('A connection without permission was not ended', async () => channels.find(channel)?.disconnect(id)).then(
        connectionsChanged,
      );
    }
  });
}

async function guard(failure: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (error) {
    AppLogger.error(error, failure);
  }
}
