import type { Table } from '~/util/tables';
import type { RemoteTransport } from './transports';

declare module '~/util/tables' {
  interface Hubs {
    remote: RemoteTables;
  }
}

export type RemoteTables = {
  /** The ways by which apps and pages on other devices, or in other apps, connect. */
  channels: Table<RemoteChannel>;
};

/** One way to connect. It asks for a permission through a bridge of `createRemoteBridge`. */
export type RemoteChannel = {
  transport: RemoteTransport;
  /**
   * Runs after every login, and again after a reset: what runs already goes on. It reads what is stored, and reaches
   * for the network only where there is a connection to serve; a link or code starts the rest. May fail.
   */
  start(): Promise<void>;
  /** What is connected, as far as this device knows; also offline. Says `connectionsChanged()` when it changes. */
  list(): RemoteConnection[];
  /**
   * Ends one connection. Its permission is gone by now. First forgets it here, with its keys, so that it stays ended
   * offline and after a restart; then tells the other side as far as possible, without keeping anybody waiting. May be
   * called for one that has ended already.
   */
  disconnect(id: string): Promise<void>;
  /** The wallet is being erased: ends every connection and erases all keys and files, also where it has not started. */
  reset(): Promise<void>;
};

export type RemoteConnection = {
  /** Among those of its channel. */
  id: string;
  /** Holds the permission; the `channelId` of its bridge. Two connections may share one. */
  subject: string;
  /** What the other side says of itself. Anybody can say anything. */
  claim: RemoteClaim;
  /** In milliseconds. */
  connectedAt?: number;
};

export type RemoteClaim = { name?: string; url?: string; icon?: string };
