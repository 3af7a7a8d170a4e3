/** A dapp without a page, which has asked for a connection. */
export type PlayedDapp = {
  /** What the wallet scans, follows or is pasted. */
  link: string;
  /** Settles when the user has connected it, and fails when they have refused. */
  connected: Promise<PlayedConnection>;
  stop(): Promise<void>;
};

export type PlayedConnection = {
  /** Those that the wallet has let it see. */
  accounts: string[];
  /** Fails with the wallet's error. */
  request(request: { method: string; params: unknown[] }): Promise<unknown>;
  disconnect(): Promise<void>;
};

export type PlayChannel = (options: { worldUrl: string }) => Promise<PlayedDapp>;
