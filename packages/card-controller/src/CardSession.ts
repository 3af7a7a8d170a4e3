import type { CardTokenStore } from './createSecretStore';
import { CardProviderError, CardProviderErrorCode, isCardAuthTokenError, mapApiError } from './errors';
import type { CardProvider } from './provider';
import type { CardProviderId, CardTokenSet } from './records';

/** The issuer and session that a call started with. If they change, its result must be ignored. */
type Place = { provider: CardProvider; generation: number };

type Reading =
  | { kind: 'open'; place: Place; tokens: CardTokenSet }
  | { kind: 'signed-out' }
  /** There is a session, but the issuer could not be reached to renew it. */
  | { kind: 'unreachable'; error: CardProviderError };

export type CardSessionOptions = {
  tokenStore: CardTokenStore;
  getActiveProvider(): CardProvider | undefined;
  isShownAsOpen(): boolean;
  onAlive(providerId: CardProviderId, tokens: CardTokenSet): void;
  /** The user's data must be hidden. Without a new reason, the known one stays. */
  onEnded(reason?: string | null): void;
  report(error: unknown, method: string, providerId?: CardProviderId): void;
};

const SIGNED_OUT: Reading = { kind: 'signed-out' };

/** The session with the active issuer. Tokens are used only for the user and issuer that they came from. */
export class CardSession {
  readonly #options: CardSessionOptions;
  #generation = 0;
  #refresh: Promise<Reading> | undefined;

  constructor(options: CardSessionOptions) {
    this.#options = options;
  }

  /** Changes with every sign-in, sign-out and switch of the issuer. */
  get generation(): number {
    return this.#generation;
  }

  async read(): Promise<Reading> {
    const place = this.#getPlace();
    if (!place) return SIGNED_OUT;
    const tokens = await this.#options.tokenStore.get(place.provider.id);
    if (!this.#isCurrent(place)) return SIGNED_OUT;
    if (!tokens) {
      // End the session only once: a signed-out view may be loading under the new generation.
      if (this.#options.isShownAsOpen()) this.#end();
      return SIGNED_OUT;
    }
    const verdict = place.provider.validateTokens(tokens);
    if (verdict === 'needs_refresh') return this.#shareRefresh(place, tokens);
    if (verdict === 'valid') {
      this.#options.onAlive(place.provider.id, tokens);
      return { kind: 'open', place, tokens };
    }
    await this.close(null);
    return SIGNED_OUT;
  }

  /** Runs an operation with the session's tokens, and retries it once with new ones if they are refused. */
  async run<Result>(operation: (provider: CardProvider, tokens: CardTokenSet) => Promise<Result>): Promise<Result> {
    return this.runIn(await this.read(), operation);
  }

  async runIn<Result>(
    reading: Reading,
    operation: (provider: CardProvider, tokens: CardTokenSet) => Promise<Result>,
  ): Promise<Result> {
    const { place, tokens } = demandOpen(reading);
    const attempt = async (withTokens: CardTokenSet) => {
      const result = await operation(place.provider, withTokens);
      if (!this.#isCurrent(place)) throw sessionEnded();
      return result;
    };
    try {
      return await attempt(tokens);
    } catch (error) {
      if (!isCardAuthTokenError(error) || !this.#isCurrent(place)) throw error;
      const renewed = await this.#renew(place, tokens);
      if (renewed.kind === 'signed-out') throw error;
      try {
        return await attempt(demandOpen(renewed).tokens);
      } catch (secondError) {
        if (isCardAuthTokenError(secondError) && this.#isCurrent(place)) await this.close(null);
        throw secondError;
      }
    }
  }

  /** Stores the tokens of a sign-in. */
  async open(providerId: CardProviderId, tokens: CardTokenSet): Promise<void> {
    this.forget();
    if (!(await this.#options.tokenStore.set(providerId, tokens))) {
      this.#options.report(new Error('Token store write failed after auth'), 'submitCredentials', providerId);
    }
  }

  /** Ends the session on this phone. */
  async close(reason: string | null): Promise<void> {
    const providerId = this.#options.getActiveProvider()?.id;
    this.#end(reason);
    if (providerId) await this.#options.tokenStore.remove(providerId);
  }

  /** Results of requests that are still running will be ignored. */
  forget(): void {
    this.#generation += 1;
    this.#refresh = undefined;
  }

  #end(reason?: string | null): void {
    this.forget();
    this.#options.onEnded(reason);
  }

  #getPlace(): Place | undefined {
    const provider = this.#options.getActiveProvider();
    return provider && { provider, generation: this.#generation };
  }

  #isCurrent = ({ generation }: Place) => generation === this.#generation;

  async #renew(place: Place, refused: CardTokenSet): Promise<Reading> {
    const tokens = await this.#options.tokenStore.get(place.provider.id);
    if (!this.#isCurrent(place) || !tokens) return SIGNED_OUT;
    // Another call has already renewed the tokens.
    if (tokens.accessToken !== refused.accessToken) return { kind: 'open', place, tokens };
    if (tokens.refreshToken) return this.#shareRefresh(place, tokens);
    await this.close('onboarding_token_revoked');
    return SIGNED_OUT;
  }

  /** A refresh token works only once, so all callers share one request. */
  #shareRefresh(place: Place, tokens: CardTokenSet): Promise<Reading> {
    if (this.#refresh) return this.#refresh;
    const refresh = this.#doRefresh(place, tokens).finally(() => {
      if (this.#refresh === refresh) this.#refresh = undefined;
    });
    this.#refresh = refresh;
    return refresh;
  }

  async #doRefresh(place: Place, old: CardTokenSet): Promise<Reading> {
    const { tokenStore, report, onAlive } = this.#options;
    const { provider } = place;
    try {
      const renewed = await provider.refreshTokens(old);
      if (!this.#isCurrent(place)) return SIGNED_OUT;
      const providerUserId = renewed.providerUserId ?? old.providerUserId ?? old.cardholderAccountId;
      const tokens = { ...renewed, providerUserId };
      await tokenStore.set(provider.id, tokens);
      if (!this.#isCurrent(place)) return SIGNED_OUT;
      onAlive(provider.id, tokens);
      return { kind: 'open', place, tokens };
    } catch (error) {
      if (!this.#isCurrent(place)) return SIGNED_OUT;
      report(error, '#doRefresh', provider.id);
      const mapped = mapApiError(error, 'refreshTokens');
      if (mapped.code !== CardProviderErrorCode.InvalidCredentials) return { kind: 'unreachable', error: mapped };
      await this.close(null);
      return SIGNED_OUT;
    }
  }
}

function demandOpen(reading: Reading): Extract<Reading, { kind: 'open' }> {
  if (reading.kind === 'unreachable') throw reading.error;
  if (reading.kind === 'signed-out') {
    throw new CardProviderError(CardProviderErrorCode.InvalidCredentials, 'Not signed in to the card', 401);
  }
  return reading;
}

const sessionEnded = () =>
  new CardProviderError(CardProviderErrorCode.Unknown, 'The card session has ended in the meantime');
