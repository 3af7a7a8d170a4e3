import { Mutex } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import type { NodeAuthTokens } from '@nembra/toprf-secure-backup';

export type TokenPair = { refreshToken: string; revokeToken: string };

/** What speaks for the user to servers, and has to survive a restart. */
export type Session = {
  nodeAuthTokens: NodeAuthTokens;
  metadataAccessToken: string;
  refreshToken: string;
  /** Renews or revokes the refresh token. */
  revokeToken?: string;
  pendingToBeRevokedTokens: TokenPair[];
};

/** A place for one text that the phone encrypts. */
export type SecretText = {
  read(): Promise<string | undefined>;
  write(text: string): Promise<void>;
  remove(): Promise<void>;
};

/** Keeps the session apart from the state, which lies in files, logs and the store. */
export class SessionVault {
  readonly #storage: SecretText;
  readonly #turns = new Mutex();
  #reading: Promise<void> | undefined;
  #session: Session | undefined;
  /** Set or erased: what was stored before counts no more. */
  #isReplaced = false;

  constructor(storage: SecretText) {
    this.#storage = storage;
  }

  /** The session as far as it has been read. */
  get current(): Session | undefined {
    return this.#session;
  }

  async load(): Promise<Session | undefined> {
    this.#reading ??= this.#read().catch((error) => {
      // A storage that fails for now must not pass for an empty one.
      this.#reading = undefined;
      throw error;
    });
    await this.#reading;
    return this.#session;
  }

  /** Resolves when it is stored. It is in force at once. */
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

  // Of several writes at once the last one counts, whichever began first.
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
