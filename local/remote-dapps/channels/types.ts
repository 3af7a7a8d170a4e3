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

/** The command line, which is logged in and sees no account. */
export type PlayedLogin = {
  link: string;
  /** Settles with what it was given. */
  loggedIn: Promise<string>;
  stop(): Promise<void>;
};

type PlayOptions = {
  worldUrl: string;
  /** Asks whoever plays for what the wallet shows. Without it, no code is needed where that is possible. */
  ask?(question: string): Promise<string>;
};
export type PlayChannel<Played = PlayedDapp> = (options: PlayOptions) => Promise<Played>;
