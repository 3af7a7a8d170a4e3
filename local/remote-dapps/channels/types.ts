/** A simulated dapp that has requested a connection. */
export type SimulatedDapp = {
  /** The link for the wallet, also shown as a QR code. */
  link: string;
  /** Resolves when the user accepts the connection, and rejects when they refuse. */
  connected: Promise<SimulatedConnection>;
  stop(): Promise<void>;
};

export type SimulatedConnection = {
  /** The accounts that the user has shared. */
  accounts: string[];
  /** Sends a request; rejects with the wallet's error. */
  request(request: { method: string; params: unknown[] }): Promise<unknown>;
  disconnect(): Promise<void>;
};

/** A login of the command line, which sees no account. */
export type SimulatedLogin = {
  link: string;
  /** Resolves with the token that the wallet sends. */
  loggedIn: Promise<string>;
  stop(): Promise<void>;
};

type PlayOptions = {
  worldUrl: string;
  /** Asks the user for the code that the wallet shows. Without it, the dapp avoids codes where possible. */
  ask?(question: string): Promise<string>;
};
export type PlayChannel<Played = SimulatedDapp> = (options: PlayOptions) => Promise<Played>;
