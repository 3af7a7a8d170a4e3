/*
 * Exchanges a provider's answer for the wallet's tokens, and reads or changes the user's answer
 * about marketing. The calls share `request`, which sets the headers and the time limit and turns
 * a failed status into an error. Answers that are used pass through a schema first, so a malformed
 * one throws here and does not reach the session.
 */
import { fetchAndRead } from '@nembra/controller-host';
import * as v from 'valibot';
import { socialLoginSettings } from '~/platform/build-settings';
import { AUTH_SERVER_MARKETING_OPT_IN_PATH } from './constants';
import type { LoginHandler, ProviderLogin } from './createLoginHandler';

const TIMEOUT_MS = 15_000;

/**
 * Accepts 1 to 8000 characters, so an empty token fails like a missing one.
 */
const TextSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(8000));
/**
 * Keys that are not listed here are dropped, so a new token from the server must be added before
 * it can reach the caller.
 */
const LoginSchema = v.object({
  id_token: TextSchema,
  /** One token for each key node, if the server provides them. */
  node_id_tokens: v.optional(v.pipe(v.array(TextSchema), v.nonEmpty())),
  access_token: TextSchema,
  metadata_access_token: TextSchema,
  refresh_token: v.optional(TextSchema),
  revoke_token: v.optional(TextSchema),
  user_id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  account_name: v.optional(v.pipe(v.string(), v.maxLength(320))),
});

/** The tokens of a login, under the server's names. */
export type CodeFlowTokens = Pick<
  v.InferOutput<typeof LoginSchema>,
  'id_token' | 'node_id_tokens' | 'access_token' | 'metadata_access_token' | 'refresh_token' | 'revoke_token'
>;

const OptInSchema = v.object({ is_opt_in: v.boolean() });

/** Sends the provider's answer to the login server, which verifies it with the provider. */
export async function exchangeLogin({ authConnection, options }: LoginHandler, login: ProviderLogin) {
  // An account sheet yields an `idToken`, sent as it is. A browser login sends its code with the
  // verifier and the return address that belong to it. The nonce goes along in both cases.
  const body = {
    connection: authConnection,
    client_id: options.clientId,
    nonce: login.nonce,
    ...('idToken' in login
      ? { id_token: login.idToken }
      : { code: login.code, code_verifier: login.codeVerifier, redirect_uri: login.redirectUri }),
  };
  const answer = await request('/login', { method: 'POST', body, failure: 'Failed to log in' });
  // Whatever remains after the id and the name are taken out becomes `tokens`.
  const { user_id: userId, account_name: accountName = '', ...tokens } = v.parse(LoginSchema, answer);
  return { userId, accountName, tokens };
}

export async function fetchMarketingOptIn(token: string): Promise<{ is_opt_in: boolean }> {
  const failure = 'Failed to get marketing opt-in status';
  return v.parse(OptInSchema, await request(AUTH_SERVER_MARKETING_OPT_IN_PATH, { method: 'GET', token, failure }));
}

export async function sendMarketingOptIn(token: string, isOptedIn: boolean): Promise<void> {
  const failure = 'Failed to update marketing opt-in status';
  const body = { opt_in_status: isOptedIn };
  await request(AUTH_SERVER_MARKETING_OPT_IN_PATH, { method: 'POST', token, body, failure });
}

type Request = { method: string; token?: string; body?: Record<string, unknown>; failure: string };

function request(path: string, { method, token, body, failure }: Request): Promise<unknown> {
  // Spreading a missing token adds nothing, so `/login` is sent without an `Authorization` header.
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  const options = { method, headers, body: body && JSON.stringify(body), timeoutMs: TIMEOUT_MS };
  return fetchAndRead(`${socialLoginSettings.authServerUrl}${path}`, options, async (response) => {
    // A 204 has no body, and parsing it would throw.
    if (response.ok) return response.status === 204 ? undefined : response.json();
    // A body that is not JSON counts as empty, and `Object` turns `null` into an object, so
    // reading `message` cannot hide the status. Without a text there, the error reads like `Failed
    // to log in: 401 - Unauthorized`.
    const { message } = Object(await response.json().catch(() => ({})));
    throw new Error(`${failure}: ${response.status} - ${typeof message === 'string' ? message : response.statusText}`);
  });
}
