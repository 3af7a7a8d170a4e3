/*
 * Carries the token calls of a social login to its authentication server. The three callbacks
 * share one post helper, which sends JSON, applies the time limit and turns an error status into
 * an HttpError. Answers that carry tokens are checked against a schema before their snake_case
 * fields are renamed for the controller. A refresh also changes the error type, so that its caller
 * can read the status code.
 */
import { fetchAndRead, HttpError } from '@nembra/controller-host';
import type { SocialLoginCallbacks } from '@nembra/seedless-onboarding-controller';
import * as v from 'valibot';
import { socialLoginSettings } from '~/platform/build-settings';

const TIMEOUT_MS = 5000;

/**
 * A token has 1 to 8000 characters, so an empty or oversized one fails the parse instead of
 * reaching the controller.
 */
const TokenSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(8000));
/**
 * The list of node tokens may be absent but not empty. When it is absent, refreshJWTToken uses the
 * single id_token as a list of one.
 */
const RefreshedSchema = v.object({
  id_token: TokenSchema,
  node_id_tokens: v.optional(v.pipe(v.array(TokenSchema), v.nonEmpty())),
  access_token: TokenSchema,
  metadata_access_token: TokenSchema,
});
/**
 * Both tokens are optional, so an answer of {} is valid and yields undefined for each. The caller
 * must handle that.
 */
const RenewedSchema = v.object({ refresh_token: v.optional(TokenSchema), revoke_token: v.optional(TokenSchema) });

/** Thrown when the login server answers with an error status. */
class RefreshTokenHttpError extends Error {
  override readonly name = 'RefreshTokenHttpError';

  constructor(readonly statusCode: number) {
    super(`The login's server answered with status ${statusCode}`);
  }
}

/** Renews and revokes the tokens of a social login at the server that issued them. */
export const socialLoginCallbacks: SocialLoginCallbacks = {
  async refreshJWTToken({ connection, refreshToken }) {
    // The catch covers only the request. Network failures and timeouts pass through unchanged, and
    // a malformed answer fails later in the parse with a validation error.
    const answer = await post('/refresh', { connection, refresh_token: refreshToken }).catch((error) => {
      throw error instanceof HttpError ? new RefreshTokenHttpError(error.httpStatus) : error;
    });
    const tokens = v.parse(RefreshedSchema, answer);
    return {
      idTokens: tokens.node_id_tokens ?? [tokens.id_token],
      accessToken: tokens.access_token,
      metadataAccessToken: tokens.metadata_access_token,
    };
  },

  async renewRefreshToken({ connection, revokeToken }) {
    const renewed = v.parse(RenewedSchema, await post('/renew', { connection, revoke_token: revokeToken }));
    return { newRefreshToken: renewed.refresh_token, newRevokeToken: renewed.revoke_token };
  },

  async revokeRefreshToken({ connection, revokeToken }) {
    // The answer is ignored. The call succeeds when post resolves and rejects on an error status.
    await post('/revoke', { connection, revoke_token: revokeToken });
  },
};

function post(path: string, body: Record<string, string>): Promise<unknown> {
  const headers = { 'Content-Type': 'application/json' };
  const request = { method: 'POST', headers, body: JSON.stringify(body), timeoutMs: TIMEOUT_MS };
  // The status is checked before the body is read, so an error page is never parsed as JSON. A 204
  // has no body, and calling json on it would throw, hence undefined.
  return fetchAndRead(`${socialLoginSettings.authServerUrl}${path}`, request, async (response) => {
    if (!response.ok) throw new HttpError(response.status, `The login's server answered with ${response.status}`);
    return response.status === 204 ? undefined : response.json();
  });
}
