/*
 * Wraps the back end's sign-in endpoints and turns their snake_case answers into the types used by
 * the controller. `logIn` gets a nonce, has it signed and trades the signature for a login token,
 * which `fetchAccess` then exchanges for access tokens as often as needed. Every answer passes
 * through `read`, so a malformed one throws before any of its values are used. Nothing is cached
 * or retried here; that is left to the caller.
 */
import { type FetchFunction, fetchJson } from '@nembra/controller-host';
import * as v from 'valibot';
import type { ClientIdentity, SessionProfile } from './types';

/** The first part of every message that signs a wallet in. */
const SIGN_IN_PREFIX = 'nembra:sign-in';
const TIMEOUT_MS = 10_000;
/**
 * 400 days are 34,560,000 seconds. A longer life makes the whole answer invalid.
 */
const LONGEST_LIFE_SECONDS = 400 * 86_400;

const IdSchema = v.pipe(v.string(), v.regex(/^[\w-]{1,128}$/));
/**
 * Excludes blanks and line breaks, so that a token fits into the `Authorization` header unchanged.
 */
const TokenSchema = v.pipe(v.string(), v.regex(/^[\w.~+/=-]{1,8192}$/));
const LifeSchema = v.pipe(v.number(), v.minValue(1), v.maxValue(LONGEST_LIFE_SECONDS));
const ProfileSchema = v.object({ profile_id: IdSchema, canonical_profile_id: IdSchema });

const NonceSchema = v.object({ nonce: IdSchema });
const LoginSchema = v.object({ login_token: TokenSchema, profile: ProfileSchema });
const AccessSchema = v.object({ access_token: TokenSchema, expires_in: LifeSchema });
const PairingSchema = v.object({ profiles: v.array(ProfileSchema) });

export type Access = { accessToken: string; lifeMs: number };

/** The sign-in requests: a key signs once, and the returned token fetches short-lived access tokens. */
export class AuthenticationApi {
  readonly #url: string;
  readonly #fetchFunction: FetchFunction | undefined;

  constructor({ authApiUrl, fetchFunction }: { authApiUrl: string; fetchFunction?: FetchFunction }) {
    this.#url = `${authApiUrl}/api/v2`;
    this.#fetchFunction = fetchFunction;
  }

  async logIn({
    publicKey,
    sign,
    client,
  }: {
    publicKey: string;
    sign: (message: string) => Promise<string>;
    client: ClientIdentity;
  }): Promise<{ loginToken: string; profile: SessionProfile }> {
    const { nonce } = read(NonceSchema, await this.#post('/nonce', { identifier: publicKey }));
    // The signature is made before the client's id is requested, and if either rejects, `/login`
    // is not sent. For the nonce `n1` and the key `k1`, the signed text is `nembra:sign-in:n1:k1`.
    const answer = await this.#post('/login', {
      public_key: publicKey,
      nonce,
      signature: await sign(`${SIGN_IN_PREFIX}:${nonce}:${publicKey}`),
      client: {
        agent: client.agent,
        kestlytics_id: await client.getKestlyticsId(),
        app_version: client.getAppVersion(),
      },
    });
    const { login_token: loginToken, profile } = read(LoginSchema, answer);
    return { loginToken, profile: toProfile(profile) };
  }

  async fetchAccess(loginToken: string): Promise<Access> {
    const answer = read(AccessSchema, await this.#post('/token', {}, loginToken));
    // Seconds become milliseconds: 3600 gives 3,600,000.
    return { accessToken: answer.access_token, lifeMs: answer.expires_in * 1000 };
  }

  /** Pairs the profiles of the other tokens with the first one. */
  async pair(accessToken: string, otherTokens: string[]): Promise<SessionProfile[]> {
    // The role of a token depends on its place: the first profile's goes into the header, the
    // others into the body.
    const answer = await this.#post('/profile/pair', { tokens: otherTokens }, accessToken);
    return read(PairingSchema, answer).profiles.map(toProfile);
  }

  /**
   * Without a token, the spread in the headers adds nothing, so `/nonce` and `/login` go out
   * without authorization.
   */
  #post(path: string, body: object, token?: string): Promise<unknown> {
    return fetchJson(`${this.#url}${path}`, {
      fetchFunction: this.#fetchFunction,
      timeoutMs: TIMEOUT_MS,
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
      body: JSON.stringify(body),
    });
  }
}

/** The error must not quote the answer, which may contain a token. */
function read<Schema extends v.GenericSchema>(schema: Schema, answer: unknown): v.InferOutput<Schema> {
  const result = v.safeParse(schema, answer);
  if (!result.success) throw new Error('The sign-in got an answer that is none');
  return result.output;
}

function toProfile(profile: v.InferOutput<typeof ProfileSchema>): SessionProfile {
  return { profileId: profile.profile_id, canonicalProfileId: profile.canonical_profile_id };
}
