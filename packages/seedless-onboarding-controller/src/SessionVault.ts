import { Mutex } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import type { NodeAuthTokens } from '@nembra/toprf-secure-backup';

export type TokenPair = { refreshToken: string; revokeToken: string };

/** The tokens that authenticate the user to servers. They have to survive a restart. */
export type Session = {
  nodeAuthTokens: NodeAuthTokens;
  metadataAccessToken: string;
  refreshToken: string;
  /** Renews or revokes the refresh token. */
  revokeToken?: string;
  pendingToBeRevokedTokens: TokenPair[];
};

/** Stores a single text that the phone encrypts. */
export type SecretText = {
  read(): Promise<string | undefined>;
  write(text: string): Promise<void>;
  remove(): Promise<void>;
};

/** Stores the session separately from the state, which is written to files, logs and the store. */
export class SessionVault {
  readonly #storage: SecretText;
  readonly #turns = new Mutex();
  #reading: Promise<void> | undefined;
  #session: Session | undefined;
  /** The session was set or erased, so the stored one is outdated. */
  #isReplaced = false;

  constructor(storage: SecretText) {
    this.#storage = storage;
  }

  /** The session, once it has been read. */
  get current(): Session | undefined {
    return this.#session;
  }

  async load(): Promise<Session | undefined> {
    this.#reading ??= this.#read().catch((error) => {
      // Try again next time: a temporary failure must not look like an empty storage.
      this.#reading = undefined;
      throw error;
    });
    await this.#reading;
    return this.#session;
  }

  /** Resolves when the session is stored. `current` changes at once. */
  async set(session: Session): Promise<void> {
    this.#replace(session);
    await this.#writeCurrent();
  }

  async change(getChanges: (session: Session) => Partial<Session>): Promise<void> {
    const session = await this.load();
    if (session) await this.set({ ...session, ...getChanges(session) });
  }

  async erase(): Promise<void> {
    this.#replace(undefined);
    await this.#writeCurrent();
  }

  #replace(session: Session | undefined): void {
    this.#session = session;
    this.#isReplaced = true;
    this.#reading = Promise.resolve();
  }

  // Of several parallel writes, the newest session wins.
  #writeCurrent(): Promise<void> {
    return this.#turns.run(() =>
      this.#session ? this.#storage.write(JSON.stringify(this.#session)) : this.#storage.remove(),
    );
  }

  async #read(): Promise<void> {
    const text = await this.#storage.read();
    if (!this.#isReplaced) this.#session = text ? (tryParseJson(text) as Session | undefined) : undefined;
  }
}
