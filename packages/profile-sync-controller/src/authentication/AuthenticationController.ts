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

/** After a failure a back end is left alone for this long, or for three times as long as it kept its callers waiting. */
const LEAST_PAUSE_MS = 3_000;

const metadata = {
  isSignedIn: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
  // Whoever has a log should not learn which profile wrote it.
  srpSessionData: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
  needsProfilePairing: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
};

export const getDefaultAuthenticationControllerState = (): AuthenticationControllerState => ({
  isSignedIn: false,
  srpSessionData: {},
});

/**
 * Signs the wallet in to the product's back end, one profile for each recovery phrase, and hands out its bearer tokens.
 * It asks nobody: the keys belong to no account.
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
  /** Counts locks and sign-outs: what was asked for before one may not come back after it. */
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
   * The token of a recovery phrase's profile, by the id of its keyring; of the first phrase without one. Signs in by
   * itself when it must, and fails at once while the wallet is locked or outside services are switched off.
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
    // Whoever asks for the profile is about to work with it, as when the network is back: that is worth another try.
    this.#failures.delete(source);
    if (!this.state.srpSessionData[source]) await this.#renew(source);
    return this.state.srpSessionData[source]!.profile;
  }

  isSignedIn(): boolean {
    return this.state.isSignedIn;
  }

  /** Opens a new session for each recovery phrase. Only the first phrase's failure counts. */
  async performSignIn(): Promise<void> {
    const first = this.#requireSource();
    await this.#renew(first);
    for (const source of this.#listSources()) {
      if (source !== first) await this.#renew(source).catch((error) => this.messenger.captureException(error));
    }
    await this.#pairProfiles();
  }

  /** Forgets the session, on the disk too. */
  async performSignOut(): Promise<void> {
    this.#abandon();
    this.update(() => getDefaultAuthenticationControllerState());
    await this.#tokens.forget();
  }

  /** Puts the profiles of all recovery phrases under the first one's, as after an import. */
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

  /** The session of a phrase that leaves the wallet goes with it. */
  #forgetRemovedPhrases(): void {
    const held = this.#listSources();
    const sessions = Object.entries(this.state.srpSessionData);
    const kept = sessions.filter(([source]) => held.includes(source));
    // A locked wallet lists none, and has not lost them.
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
      // The session of the first phrase is what counts; the next sign-in pairs again.
      this.messenger.captureException(error);
    }
  }

  /** Everybody who asks meanwhile gets the outcome of the one sign-in under way. */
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
      // The first entry is the wallet's own profile, whichever was opened first.
      state.srpSessionData = Object.fromEntries(
        this.#listSources().flatMap((id) => (sessions[id] ? [[id, sessions[id]]] : [])),
      );
      state.isSignedIn = true;
      // Whoever asks first opens the session of a new phrase, and need not be the one that pairs it.
      if (areApart(state)) state.needsProfilePairing = true;
    });
    return token;
  }

  /** Nothing when the back end wants another signature. */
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

  /** The recovery phrase that is meant, if the wallet may speak for it now. */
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

/** Tells whether the back end takes the phrases for those of several users. */
function areApart({ srpSessionData }: AuthenticationControllerState): boolean {
  return new Set(Object.values(srpSessionData).map(({ profile }) => profile.canonicalProfileId)).size > 1;
}

/** Renewed a little early, so that it does not end on its way. */
function isFresh({ since, lifeMs }: SessionToken): boolean {
  return isYoungerThan(lifeMs - Math.min(30_000, lifeMs / 4), since);
}
