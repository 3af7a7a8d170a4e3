import { BaseController, HttpError, isYoungerThan } from '@nembra/controller-host';
import { KeyringTypes, walletLocked } from '@nembra/keyring-controller';
import type { MessageSignerRequest } from '@nembra/message-signer';
import { askSigner } from '../signer';
import { AuthenticationApi } from './AuthenticationApi';
import { type SessionToken, SessionTokens } from './SessionTokens';
import type {
  AuthenticationControllerMessenger,
  AuthenticationControllerMethods,
  AuthenticationControllerOptions,
  AuthenticationControllerState,
  SessionProfile,
} from './types';

/**
 * The shortest pause after a failed request. After a slow failure, the pause is three times as long as the wait was.
 */
const LEAST_PAUSE_MS = 3_000;

const metadata = {
  isSignedIn: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
  // Logs must not reveal which profile wrote them.
  srpSessionData: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
  needsProfilePairing: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
};

export const getDefaultAuthenticationControllerState = (): AuthenticationControllerState => ({
  isSignedIn: false,
  srpSessionData: {},
});

/**
 * Signs the wallet in to the product's back end, with one profile for each recovery phrase, and provides bearer tokens.
 * The user is not asked, as the sign-in keys do not belong to any account.
 */
export class AuthenticationController
  extends BaseController<'AuthenticationController', AuthenticationControllerState, AuthenticationControllerMessenger>
  implements AuthenticationControllerMethods
{
  readonly #options: AuthenticationControllerOptions;
  readonly #tokens: SessionTokens;
  readonly #renewals = new Map<string, Promise<SessionToken>>();
  readonly #failures = new Map<string, { error: unknown; at: number; pauseMs: number }>();
  #api: AuthenticationApi | undefined;
  /** Counts locks and sign-outs: the result of an earlier request must not be stored after one. */
  #era = 0;

  constructor(options: AuthenticationControllerOptions) {
    const { messenger, state } = options;
    super({
      name: 'AuthenticationController',
      metadata,
      messenger,
      state: { ...getDefaultAuthenticationControllerState(), ...state },
    });
    this.#options = options;
    this.#tokens = new SessionTokens(options.tokenStorage);
    messenger.registerMethodActionHandlers(this, [
      'getBearerToken',
      'getSessionProfile',
      'isSignedIn',
      'performSignIn',
      'performSignOut',
    ]);
    messenger.subscribe('KeyringController:lock', () => {
      this.#abandon();
      this.#tokens.letGo();
    });
    messenger.subscribe(
      'KeyringController:stateChange',
      () => this.#forgetRemovedPhrases(),
      ({ keyrings }) => keyrings,
    );
  }

  /**
   * The token for a recovery phrase's profile, by its keyring's id; by default for the first phrase. Signs in if
   * necessary. Throws at once while the wallet is locked or outside services are switched off.
   */
  async getBearerToken(entropySource?: string): Promise<string> {
    const source = this.#requireSource(entropySource);
    const held = await this.#tokens.get(source);
    if (held && isFresh(held) && this.state.srpSessionData[source]) return held.accessToken;
    const failure = this.#failures.get(source);
    if (failure && isYoungerThan(failure.pauseMs, failure.at)) throw failure.error;
    return (await this.#renew(source, held)).accessToken;
  }

  async getSessionProfile(entropySource?: string): Promise<SessionProfile> {
    const source = this.#requireSource(entropySource);
    // The profile is needed now, for example after the network has returned, so try again despite a recent failure.
    this.#failures.delete(source);
    if (!this.state.srpSessionData[source]) await this.#renew(source);
    return this.state.srpSessionData[source]!.profile;
  }

  isSignedIn(): boolean {
    return this.state.isSignedIn;
  }

  /** Opens a new session for each recovery phrase. Throws only if the first phrase fails. */
  async performSignIn(): Promise<void> {
    const first = this.#requireSource();
    await this.#renew(first);
    for (const source of this.#listSources()) {
      if (source !== first) await this.#renew(source).catch((error) => this.messenger.captureException(error));
    }
    await this.#pairProfiles();
  }

  /** Deletes the session, including its stored tokens. */
  async performSignOut(): Promise<void> {
    this.#abandon();
    this.update(() => getDefaultAuthenticationControllerState());
    await this.#tokens.forget();
  }

  /** Pairs the profiles of all recovery phrases with the first one, for example after an import. */
  async requestProfilePairing(): Promise<void> {
    this.update((state) => {
      state.needsProfilePairing = true;
    });
    await this.#pairProfiles();
  }

  override destroy(): void {
    this.#abandon();
    super.destroy();
  }

  #abandon(): void {
    this.#era += 1;
    this.#renewals.clear();
    this.#failures.clear();
  }

  /** Deletes the sessions of phrases that were removed from the wallet. */
  #forgetRemovedPhrases(): void {
    const held = this.#listSources();
    const sessions = Object.entries(this.state.srpSessionData);
    const kept = sessions.filter(([source]) => held.includes(source));
    // A locked wallet lists no phrases, although it still has them.
    if (held.length === 0 || kept.length === sessions.length) return;
    this.update((state) => {
      state.srpSessionData = Object.fromEntries(kept);
    });
    this.#tokens.keepOnly(held).catch((error) => this.messenger.captureException(error));
  }

  async #pairProfiles(): Promise<void> {
    const [first, ...others] = this.#listSources();
    if (!first || (this.state.needsProfilePairing === false && others.every((id) => this.state.srpSessionData[id])))
      return;
    const era = this.#era;
    try {
      const token = await this.getBearerToken(first);
      const otherTokens = [];
      for (const source of others) otherTokens.push(await this.getBearerToken(source));
      const profiles = otherTokens.length > 0 ? await this.#getApi().pair(token, otherTokens) : [];
      if (era !== this.#era) return;
      this.update((state) => {
        for (const { profile } of Object.values(state.srpSessionData)) {
          const paired = profiles.find(({ profileId }) => profileId === profile.profileId);
          if (paired) profile.canonicalProfileId = paired.canonicalProfileId;
        }
        state.needsProfilePairing = areApart(state);
      });
    } catch (error) {
      // The session of the first phrase is enough to work; the next sign-in pairs again.
      this.messenger.captureException(error);
    }
  }

  /** Parallel callers share one running sign-in. */
  #renew(source: string, held?: SessionToken): Promise<SessionToken> {
    const running = this.#renewals.get(source);
    if (running) return running;
    const startedAt = Date.now();
    const renewal = this.#openSession(source, held);
    this.#renewals.set(source, renewal);
    const settle = (error?: unknown) => {
      if (this.#renewals.get(source) !== renewal) return;
      this.#renewals.delete(source);
      this.#failures.delete(source);
      if (!error || !this.#options.isAllowed()) return;
      const pauseMs = Math.max(LEAST_PAUSE_MS, 3 * (Date.now() - startedAt));
      this.#failures.set(source, { error, at: Date.now(), pauseMs });
    };
    renewal.then(() => settle(), settle);
    return renewal;
  }

  async #openSession(source: string, held: SessionToken | undefined): Promise<SessionToken> {
    const era = this.#era;
    const checkStillWanted = () => {
      if (era !== this.#era) throw new Error('The wallet was locked or signed out meanwhile');
      this.#requireSource(source);
    };
    const known = this.state.srpSessionData[source]?.profile;
    const renewed = held && known && (await this.#renewAccess(held));
    const { profile, token } = renewed ? { profile: known, token: renewed } : await this.#logIn(source);
    checkStillWanted();
    await this.#tokens.set(source, token, this.#listSources()).catch((error) => this.messenger.captureException(error));
    checkStillWanted();
    this.update((state) => {
      const sessions = { ...state.srpSessionData, [source]: { profile } };
      // The first entry must be the wallet's own profile, in whatever order the sessions were opened.
      state.srpSessionData = Object.fromEntries(
        this.#listSources().flatMap((id) => (sessions[id] ? [[id, sessions[id]]] : [])),
      );
      state.isSignedIn = true;
      // The session of a new phrase may be opened by a client that does not pair it.
      if (areApart(state)) state.needsProfilePairing = true;
    });
    return token;
  }

  /** Undefined if the back end requires a new signature. */
  async #renewAccess({ loginToken }: SessionToken): Promise<SessionToken | undefined> {
    try {
      return await this.#fetchAccess(loginToken);
    } catch (error) {
      if (error instanceof HttpError && [400, 401, 403, 404].includes(error.httpStatus)) return undefined;
      throw error;
    }
  }

  async #logIn(entropySource: string): Promise<{ profile: SessionProfile; token: SessionToken }> {
    const ask = (request: MessageSignerRequest) =>
      askSigner((asked) => this.messenger.call('MoxelController:handleRequest', asked), request);
    const { loginToken, profile } = await this.#getApi().logIn({
      publicKey: await ask({ method: 'getPublicKey', params: { entropySource } }),
      sign: (message) => ask({ method: 'signMessage', params: { entropySource, message } }),
      client: this.#options.kestlytics,
    });
    return { profile, token: await this.#fetchAccess(loginToken) };
  }

  async #fetchAccess(loginToken: string): Promise<SessionToken> {
    const since = Date.now();
    return { loginToken, since, ...(await this.#getApi().fetchAccess(loginToken)) };
  }

  #getApi(): AuthenticationApi {
    this.#api ??= new AuthenticationApi({ ...this.#options.config, fetchFunction: this.#options.fetchFunction });
    return this.#api;
  }

  /** The requested recovery phrase. Throws if the wallet cannot use it now. */
  #requireSource(entropySource?: string): string {
    const sources = this.#listSources();
    if (sources.length === 0) throw walletLocked();
    if (!this.#options.isAllowed()) throw new Error('Outside services are switched off');
    const source = entropySource ?? sources[0]!;
    if (!sources.includes(source)) throw new Error('The wallet has no such recovery phrase');
    return source;
  }

  #listSources(): string[] {
    const { isUnlocked, keyrings } = this.messenger.call('KeyringController:getState');
    if (!isUnlocked) return [];
    return keyrings.filter(({ type }) => type === KeyringTypes.hd).map(({ metadata: { id } }) => id);
  }
}

/** Whether the back end still treats the phrases as different users. */
function areApart({ srpSessionData }: AuthenticationControllerState): boolean {
  return new Set(Object.values(srpSessionData).map(({ profile }) => profile.canonicalProfileId)).size > 1;
}

/** Renew a little early, so that the token does not expire during a request. */
function isFresh({ since, lifeMs }: SessionToken): boolean {
  return isYoungerThan(lifeMs - Math.min(30_000, lifeMs / 4), since);
}
