import { Mutex } from '@nembra/controller-host';
import { isObject, tryParseJson } from '@nembra/primitives';
import type { TokenStorage } from './types';

export type SessionToken = {
  /** Fetches access tokens without another signature. */
  loginToken: string;
  accessToken: string;
  /** The phone's time when the access token came, and how long it is good from then on. */
  since: number;
  lifeMs: number;
};

/** The tokens by entropy source: read from their storage once for each unlock, and written back with each change. */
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

  /** Also lets go of the phrases that the wallet holds no longer. */
  async set(entropySource: string, token: SessionToken, heldSources: readonly string[]): Promise<void> {
    const tokens = await this.#load();
    tokens.set(entropySource, token);
    await this.#store(tokens, heldSources);
  }

  async keepOnly(heldSources: readonly string[]): Promise<void> {
    await this.#store(await this.#load(), heldSources);
  }

  /** Keeps them in their storage only. */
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
      // Forgotten meanwhile: a write now would bring the old session back.
      if ((await this.#loaded) === tokens) await this.#storage.write(JSON.stringify([...tokens]));
    });
  }

  #load(): Promise<Map<string, SessionToken>> {
    // A storage that cannot be read costs one more sign-in.
    this.#loaded ??= this.#storage.read().then(parseTokens, () => new Map());
    return this.#loaded;
  }
}

function parseTokens(text: string | undefined): Map<string, SessionToken> {
  const entries = text ? tryParseJson(text) : undefined;
  if (!Array.isArray(entries)) return new Map();
  return new Map(entries.filter((entry) => Array.isArray(entry) && isObject(entry[1])) as [string, SessionToken][]);
}
