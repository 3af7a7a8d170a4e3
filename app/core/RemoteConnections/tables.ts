import type { Table } from '~/util/tables';
import type { RemoteTransport } from './transports';

declare module '~/util/tables' {
  interface Hubs {
    remote: RemoteTables;
  }
}

export type RemoteTables = {
  /** The channels by which apps and pages on other devices, or in other apps, connect. */
  channels: Table<RemoteChannel>;
};

/** One way to connect. It requests its permission through a bridge of `createRemoteBridge`. */
export type RemoteChannel = {
  transport: RemoteTransport;
  /**
   * Called after every login, and again after a reset; a running channel just continues. Reads what is stored, and
   * uses the network only if there is a connection to serve: a link or a code starts the rest. May fail.
   */
  start(): Promise<void>;
  /** Returns the connections that this device knows, also offline. Call `connectionsChanged()` when they change. */
  list(): RemoteConnection[];
  /**
   * Ends one connection, whose permission is already revoked. First delete it here with its keys, so that it stays
   * ended offline and after a restart. Then notify the other side if possible, without making the caller wait. May be
   * called for a connection that has already ended.
   */
  disconnect(id: string): Promise<void>;
  /**
   * Called when the wallet is erased: end every connection and erase all keys and files, even if the channel was never
   * started.
   */
  reset(): Promise<void>;
};

export type RemoteConnection = {
  /** Unique within its channel. */
  id: string;
  /** The subject of the permission, which is the `channelId` of the bridge. Two connections may share one. */
  subject: string;
  /** What the other side says about itself. It is not verified. */
  claim: RemoteClaim;
  /** In milliseconds. */
  connectedAt?: number;
};

export type RemoteClaim = { name?: string; url?: string; icon?: string };
