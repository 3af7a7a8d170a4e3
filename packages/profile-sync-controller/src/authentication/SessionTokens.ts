import { Mutex } from '@nembra/controller-host';
import { isObject, tryParseJson } from '@nembra/primitives';
import type { TokenStorage } from './types';

export type SessionToken = {
  /** Fetches access tokens without a new signature. */
  loginToken: string;
  accessToken: string;
  /** The phone's time when the access token arrived, and how long it is valid from then on. */
  since: number;
  lifeMs: number;
};

/** The tokens by entropy source. They are read from storage once after each unlock, and stored with each change. */
export class SessionTokens {
  readonly #storage: TokenStorage;
  readonly #turns = new Mutex();
  #loaded: Promise<Map<string, SessionToken>> | undefined;

  constructor(storage: TokenStorage) {
    this.#storage = storage;
  }

  async get(entropySource: string): Promise<SessionToken | undefined> {
    return (await this.#load()).get(entropySource);
  }

  /** Also removes tokens of phrases that are no longer in the wallet. */
  async set(entropySource: string, token: SessionToken, heldSources: readonly string[]): Promise<void> {
    const tokens = await this.#load();
    tokens.set(entropySource, token);
    await this.#store(tokens, heldSources);
  }

  async keepOnly(heldSources: readonly string[]): Promise<void> {
    await this.#store(await this.#load(), heldSources);
  }

  /** Clears the tokens from memory; the stored ones stay. */
  letGo(): void {
    this.#loaded = undefined;
  }

  async forget(): Promise<void> {
    this.#loaded = Promise.resolve(new Map());
    await this.#turns.run(() => this.#storage.remove());
  }

  async #store(tokens: Map<string, SessionToken>, heldSources: readonly string[]): Promise<void> {
    for (const source of tokens.keys()) if (!heldSources.includes(source)) tokens.delete(source);
    await this.#turns.run(async () => {
      // The tokens were deleted meanwhile, and writing them would restore the old session.
      if ((await this.#loaded) === tokens) await this.#storage.write(JSON.stringify([...tokens]));
    });
  }

  #load(): Promise<Map<string, SessionToken>> {
    // If the storage cannot be read, the wallet signs in again.
    this.#loaded ??= this.#storage.read().then(parseTokens, () => new Map());
    return this.#loaded;
  }
}

function parseTokens(text: string | undefined): Map<string, SessionToken> {
  const entries = text ? tryParseJson(text) : undefined;
  if (!Array.isArray(entries)) return new Map();
  return new Map(entries.filter((entry) => Array.isArray(entry) && isObject(entry[1])) as [string, SessionToken][]);
}
