/*
 * Runs the issuer's sign-in and turns its answers into sessions, token sets and typed errors. The
 * steps have a fixed order: initiateAuth opens a session, handleEmailPassword logs in with it, a
 * second time if a code is required, and #completeAuth trades the login for an authorization code
 * and then for tokens. What links the steps lies in the session's _metadata and not in the class,
 * so the caller must hand the same session on. refreshTokens later needs nothing but the token
 * set.
 */
import { correctedNow } from '@nembra/controller-host';
import { toErrorMessage } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { base64urlnopad } from '@scure/base';
import * as v from 'valibot';
import { CardApiError, CardProviderError, CardProviderErrorCode, mapApiError } from '../errors';
import { readAnswer } from '../readAnswer';
import type { CardAuthResult, CardAuthSession, CardCredentials, CardLocation, CardTokenSet } from '../records';
import { type BaanxService, mapCountryToLocation } from './BaanxService';

type EmailPassword = Extract<CardCredentials, { type: 'email_password' }>;

/**
 * An empty token is refused here, since the session takes it as its id and #completeAuth has to
 * send it back.
 */
const InitiateSchema = v.object({ token: v.pipe(v.string(), v.minLength(1)) });
/**
 * The fields are optional because the answer differs by outcome: a code is required, onboarding is
 * unfinished, or the login is complete.
 */
const LoginSchema = v.object({
  isOtpRequired: v.nullish(v.boolean()),
  phase: v.nullish(v.string()),
  userId: v.nullish(v.string()),
  phoneNumber: v.nullish(v.string()),
  accessToken: v.nullish(v.string()),
});
const AuthorizeSchema = v.object({ state: v.string(), code: v.string() });
const TokenSchema = v.object({
  access_token: v.pipe(v.string(), v.minLength(1)),
  refresh_token: v.nullish(v.string()),
  expires_in: v.number(),
  refresh_token_expires_in: v.nullish(v.number()),
});
/**
 * The session passes through the caller between the steps, so its metadata is checked again before
 * the exchange.
 */
const MetadataSchema = v.object({
  initiateToken: v.string(),
  location: v.picklist(['us', 'international']),
  state: v.string(),
  codeVerifier: v.string(),
});

/**
 * The issuer gives lifetimes in seconds, while the clock and the stored expiry times use
 * milliseconds.
 */
const SECOND_MS = 1000;

/**
 * The issuer's sign-in: e-mail and password, a code if required, then an OAuth exchange (PKCE) that only this app can
 * complete.
 */
export class BaanxSignIn {
  readonly #service: BaanxService;
  readonly #redirectUrl: string;

  constructor(service: BaanxService, redirectUrl: string) {
    this.#service = service;
    this.#redirectUrl = redirectUrl;
  }

  /**
   * Makes a new state and verifier for this session. #completeAuth needs both again, so a session
   * cannot be finished with the metadata of another one.
   */
  async initiateAuth(country: string): Promise<CardAuthSession> {
    const location = mapCountryToLocation(country);
    const state = randomText();
    const { codeVerifier, codeChallenge } = generatePKCEPair();
    const { apiKey } = this.#service;
    // URLSearchParams escapes the values, so the redirect URL can be part of the query without
    // breaking the path.
    const query = new URLSearchParams([
      ['client_id', apiKey],
      ['client_secret', apiKey],
      ['state', state],
      ['code_challenge', codeChallenge],
      ['code_challenge_method', 'S256'],
      ['mode', 'api'],
      ['response_type', 'code'],
      ['redirect_uri', this.#redirectUrl],
    ]);
    const path = `/v1/auth/oauth/authorize/initiate?${query}`;
    const { token } = readAnswer(InitiateSchema, await this.#service.request(path, { location }), 'initiateAuth');
    return {
      id: token,
      currentStep: { type: 'email_password' },
      _metadata: { initiateToken: token, location, state, codeVerifier },
    };
  }

  /**
   * Ends in one of three ways: a request for a code, a hint that onboarding is unfinished, or
   * tokens. After a request for a code, the caller calls again with the same session and the
   * otpCode added.
   */
  async handleEmailPassword(session: CardAuthSession, credentials: EmailPassword): Promise<CardAuthResult> {
    const { email, password, otpCode } = credentials;
    const location: CardLocation = session._metadata.location === 'us' ? 'us' : 'international';
    // Without a code the key is left out altogether and not sent as an empty value.
    const body = { email, password, ...(otpCode && { otpCode }) };
    // Login failures have their own mapping because a status of 400 means a wrong code only if a
    // code was sent.
    const answer = await this.#service
      .request('/v1/auth/login', { method: 'POST', location, body })
      .catch((error) => Promise.reject(mapLoginError(error, Boolean(otpCode))));
    const login = readAnswer(LoginSchema, answer, 'login');
    // This check comes before the one for the phase, so an answer with both asks for the code
    // first. The user id is written into the caller's session object itself.
    if (login.isOtpRequired) {
      session._metadata.otpUserId = login.userId;
      return { done: false, nextStep: { type: 'otp', destination: login.phoneNumber || email } };
    }
    // An account in an onboarding phase gets no tokens yet; the exchange below is not started.
    if (login.phase) {
      return { done: false, onboardingRequired: { sessionId: login.userId ?? '', phase: login.phase } };
    }
    try {
      // The await is needed: without it a rejected promise would leave the method past this catch
      // and remain unmapped.
      return await this.#completeAuth(session, login);
    } catch (error) {
      throw mapApiError(error, 'completeAuth');
    }
  }

  /**
   * Returns a new token set and leaves the given one as it is. Without a refresh token it fails
   * before a request is made.
   */
  async refreshTokens(tokens: CardTokenSet): Promise<CardTokenSet> {
    const { refreshToken, refreshTokenExpiresAt, location, providerUserId } = tokens;
    const { InvalidCredentials } = CardProviderErrorCode;
    if (!refreshToken) throw new CardProviderError(InvalidCredentials, 'No refresh token available', 401);
    try {
      // The order of the spread below matters: old values come first and new ones replace them.
      // That works because #requestTokens omits missing keys and does not set them to undefined.
      // The user id comes last, as the token answer has none.
      const grant = { grant_type: 'refresh_token', refresh_token: refreshToken };
      // If the answer has no new refresh token, the old one stays valid.
      return { refreshToken, refreshTokenExpiresAt, ...(await this.#requestTokens(grant, location)), providerUserId };
    } catch (error) {
      // These statuses mean that the refresh token itself was refused, so a new sign-in is needed.
      // Others, such as 500, go through the general mapping, so that an outage is not taken for
      // wrong credentials.
      if (error instanceof CardApiError && [400, 401, 403].includes(error.statusCode)) {
        throw new CardProviderError(InvalidCredentials, 'Refresh token rejected', error.statusCode);
      }
      throw mapApiError(error, 'refreshTokens');
    }
  }

  /**
   * Sends the initiate token under the login's access token to get a code, then exchanges the
   * code. Errors from here are mapped by handleEmailPassword.
   */
  async #completeAuth(session: CardAuthSession, login: v.InferOutput<typeof LoginSchema>): Promise<CardAuthResult> {
    const metadata = v.safeParse(MetadataSchema, session._metadata);
    if (!metadata.success) {
      throw new Error('Invalid auth session: missing initiateToken, location, state, or codeVerifier in _metadata');
    }
    const { initiateToken, location, state, codeVerifier } = metadata.output;
    const answer = await this.#service.request('/v1/auth/oauth/authorize', {
      method: 'POST',
      location,
      body: { token: initiateToken },
      headers: { Authorization: `Bearer ${login.accessToken ?? ''}` },
    });
    const authorization = readAnswer(AuthorizeSchema, answer, 'completeAuth');
    // A code from another person's sign-in would open their account here.
    if (authorization.state !== state) throw new Error('OAuth state mismatch — possible CSRF attack');
    // OAuth ties the exchange to its start: the redirect URI must equal the one in initiateAuth,
    // and the verifier must be the one whose hash was sent there.
    const grant = {
      grant_type: 'authorization_code',
      code: authorization.code,
      code_verifier: codeVerifier,
      redirect_uri: this.#redirectUrl,
    };
    const tokenSet = await this.#requestTokens(grant, location);
    return { done: true, tokenSet: { ...tokenSet, providerUserId: login.userId ?? undefined } };
  }

  /**
   * Serves both grants, the first exchange and the refresh.
   */
  async #requestTokens(grant: Record<string, string>, location: CardLocation): Promise<CardTokenSet> {
    const answer = await this.#service.request('/v1/auth/oauth/token', {
      method: 'POST',
      location,
      body: grant,
      headers: { 'x-secret-key': this.#service.apiKey },
    });
    const { access_token, refresh_token, expires_in, refresh_token_expires_in } = readAnswer(
      TokenSchema,
      answer,
      'token',
    );
    // The time is read after the answer has arrived. An expires_in of 3600 becomes now +
    // 3,600,000.
    const now = correctedNow();
    return {
      accessToken: access_token,
      ...(refresh_token && { refreshToken: refresh_token }),
      accessTokenExpiresAt: now + expires_in * SECOND_MS,
      ...(refresh_token_expires_in && { refreshTokenExpiresAt: now + refresh_token_expires_in * SECOND_MS }),
      location,
    };
  }
}

/** The verifier proves at the end of a sign-in that this app started it; only its hash is sent at the start. */
export function generatePKCEPair(codeVerifier = randomText()): { codeVerifier: string; codeChallenge: string } {
  // The hash is taken over the verifier's text, not over the random bytes behind it, as the S256
  // method requires.
  return { codeVerifier, codeChallenge: base64urlnopad.encode(sha256(new TextEncoder().encode(codeVerifier))) };
}

/**
 * 32 random bytes give 43 characters of unpadded base64url, the shortest verifier that PKCE
 * allows.
 */
const randomText = () => base64urlnopad.encode(crypto.getRandomValues(new Uint8Array(32)));

/**
 * The order of the tests decides the result. The text about a disabled account is looked for
 * first, because it is more exact than any status. A 400 without a code matches no test and ends
 * as Unknown.
 */
function mapLoginError(error: unknown, hasCode: boolean): CardProviderError {
  const { AccountDisabled, InvalidOtp, InvalidCredentials, ServerError, Timeout, Network, Unknown } =
    CardProviderErrorCode;
  if (error instanceof CardApiError) {
    const { statusCode } = error;
    if (error.responseBody.includes('account has been disabled')) {
      return new CardProviderError(AccountDisabled, 'Account has been disabled', statusCode);
    }
    if (statusCode === 400 && hasCode) return new CardProviderError(InvalidOtp, 'Invalid OTP code', 400);
    if ([401, 403, 404].includes(statusCode)) {
      return new CardProviderError(InvalidCredentials, 'Invalid login details', statusCode);
    }
    if (statusCode >= 500) return new CardProviderError(ServerError, 'Server error', statusCode);
    if (statusCode === 408) return new CardProviderError(Timeout, 'Login request timed out', 408);
    if (statusCode === 0) return new CardProviderError(Network, 'Network error during login', 0);
  }
  return new CardProviderError(Unknown, toErrorMessage(error) || 'Login failed');
}
