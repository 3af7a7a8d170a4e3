/*
 * Runs a sign-in by authorization code with PKCE, in memory. The client's challenge and the user's
 * login are stored separately, authorize joins them into a short-lived code, and exchange trades
 * that code and the verifier for an access and a refresh token. Each of these steps removes what
 * the one before stored, and renew does the same with a refresh token. Access tokens are looked up
 * without being removed, so they serve many requests until they expire or are ended. The region is
 * compared at each step that reads a stored entry for a client.
 */
import { createHash, randomBytes } from 'node:crypto';
import { BaanxRefusal } from './refusal';

const LOGIN_LIFETIME_MS = 10 * 60_000;
const CODE_LIFETIME_MS = 60_000;
const ACCESS_SECONDS = 3600;
const REFRESH_SECONDS = 30 * 86_400;

/** Users in the United States have an API of their own. */
export type Region = 'us' | 'international';
type Held<Value> = Value & { expiresAt: number };
type Initiated = { challenge: string; redirectUri: string; state: string; region: Region };

/**
 * 24 bytes become 32 characters that need no escaping in a URL.
 */
const randomText = () => randomBytes(24).toString('base64url');

/** Sign-ins in progress and open sessions. Every code and token is valid once and expires. */
export class Sessions {
  readonly #initiated = new Map<string, Held<Initiated>>();
  readonly #logins = new Map<string, Held<{ userId: string; region: Region }>>();
  readonly #codes = new Map<string, Held<Initiated & { userId: string }>>();
  readonly #access = new Map<string, Held<{ userId: string; region: Region }>>();
  /**
   * Remembers the access token of its pair, so that ending or renewing a session can find the
   * other half.
   */
  readonly #refresh = new Map<string, Held<{ userId: string; region: Region; accessToken: string }>>();

  constructor(readonly now: () => number) {}

  initiate(initiated: Initiated): string {
    return this.#keep(this.#initiated, initiated, LOGIN_LIFETIME_MS);
  }

  logIn(userId: string, region: Region): string {
    return this.#keep(this.#logins, { userId, region }, LOGIN_LIFETIME_MS);
  }

  authorize({ initiateToken, loginToken, region }: { initiateToken: string; loginToken: string; region: Region }) {
    // Both are taken before the check, so when one does not fit, the other is spent too and the
    // sign-in starts over.
    const login = this.#take(this.#logins, loginToken);
    const initiated = this.#take(this.#initiated, initiateToken);
    if (!login || !initiated || login.region !== region || initiated.region !== region) {
      throw new BaanxRefusal(401, 'Unauthorized');
    }
    const { userId } = login;
    return { state: initiated.state, code: this.#keep(this.#codes, { ...initiated, userId }, CODE_LIFETIME_MS) };
  }

  exchange(given: { code: string; verifier: string; redirectUri: string; region: Region }) {
    const held = this.#take(this.#codes, given.code);
    // The S256 method of PKCE: the client sent this hash at the start and shows the verifier only
    // now, so a code is of no use without it.
    const challenge = createHash('sha256').update(given.verifier).digest('base64url');
    const isRight =
      held?.challenge === challenge && held.redirectUri === given.redirectUri && held.region === given.region;
    // Without an entry isRight is already false; testing held as well lets the compiler know that
    // it exists below.
    if (!held || !isRight) throw new BaanxRefusal(400, 'invalid_grant');
    return this.#open(held.userId, held.region);
  }

  renew(refreshToken: string, region: Region) {
    const held = this.#take(this.#refresh, refreshToken);
    if (!held || held.region !== region) throw new BaanxRefusal(401, 'invalid_grant');
    // The old access token ends at once, even with time left, because #open issues a new pair.
    this.#access.delete(held.accessToken);
    return this.#open(held.userId, held.region);
  }

  /** The user of an access token; refuses a token of the other region. */
  userOf(accessToken: string, region: Region): string {
    const held = this.#access.get(accessToken);
    if (!held || held.expiresAt < this.now() || held.region !== region) throw new BaanxRefusal(401, 'Unauthorized');
    return held.userId;
  }

  end(accessToken: string): void {
    this.#access.delete(accessToken);
    // Refresh tokens are keyed by their own text, so the partner has to be searched for. Deleting
    // from a Map while iterating over it is well defined.
    for (const [token, held] of this.#refresh) if (held.accessToken === accessToken) this.#refresh.delete(token);
  }

  /** Ends a user's access tokens, with `isRevoked` the refresh tokens too. */
  expire(userId: string, isRevoked: boolean): void {
    for (const [token, held] of this.#access) if (held.userId === userId) this.#access.delete(token);
    for (const [token, held] of this.#refresh) {
      // Without isRevoked the refresh token stays, so the client can still renew its session.
      if (isRevoked && held.userId === userId) this.#refresh.delete(token);
    }
  }

  #open(userId: string, region: Region) {
    const accessToken = this.#keep(this.#access, { userId, region }, ACCESS_SECONDS * 1000);
    const refreshToken = this.#keep(this.#refresh, { userId, region, accessToken }, REFRESH_SECONDS * 1000);
    return {
      access_token: accessToken,
      refresh_token: refreshToken,
      expires_in: ACCESS_SECONDS,
      refresh_token_expires_in: REFRESH_SECONDS,
    };
  }

  #keep<Value>(held: Map<string, Held<Value>>, value: Value, lifetimeMs: number): string {
    const key = randomText();
    // The new expiry has to follow the spread: authorize passes a value that still carries the
    // ten-minute expiry of its first step, and a code lasts one minute.
    held.set(key, { ...value, expiresAt: this.now() + lifetimeMs });
    return key;
  }

  #take<Value>(held: Map<string, Held<Value>>, key: string): Held<Value> | undefined {
    const value = held.get(key);
    // Removed before the expiry is tested, so an entry that comes too late is cleared as well.
    held.delete(key);
    return value && value.expiresAt >= this.now() ? value : undefined;
  }
}
