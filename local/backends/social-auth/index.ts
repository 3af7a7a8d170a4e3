/*
 * Exchanges a login at a provider for sessions of its own, and keeps each user's choice about
 * marketing messages. A login arrives either as a code, which is first redeemed at the provider,
 * or as a finished token; both ways end in the same check of signature, issuer, audience and nonce
 * before a session is opened. From then on the provider plays no part: refresh, renewal and
 * revocation go by the session's own tokens, and the opt-in routes identify the user by the access
 * token. The commands reach the same sessions and providers without the login routes.
 */
import { createRemoteJWKSet, jwtVerify } from 'jose';
import * as v from 'valibot';
import { RequestError } from '../../http';
import { type Backend, type BackendRequest, command, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { createProviders } from './createProviders';
import { createSocialSessions, readSocialToken } from './tokens';

export {
  audienceOf,
  createSocialSessions,
  KEY_NODES,
  readSocialToken,
  type SocialIdentity,
  type SocialTokens,
} from './tokens';

/**
 * The fields that both kinds of login share. The rest of the body is read separately, as a token
 * or as a code.
 */
const LoginSchema = v.object({
  connection: v.picklist(['google', 'apple', 'telegram']),
  client_id: v.string(),
  nonce: v.pipe(v.string(), v.minLength(16)),
});
/** The code from a provider's login page, to be exchanged for a token. */
const CodeSchema = v.object({ code: v.string(), code_verifier: v.string(), redirect_uri: v.string() });
/** The phone's account sheet returns the token itself. */
const TokenSchema = v.object({ id_token: v.string() });
const PhoneAccountSchema = v.object({ name: v.string(), client_id: v.string(), nonce: v.string() });
const RefreshSchema = v.object({ connection: v.string(), refresh_token: v.string() });
/**
 * Serves renewal as well as revocation, since both identify the session by its revoke token.
 */
const RevokeSchema = v.object({ connection: v.string(), revoke_token: v.string() });
const OptInSchema = v.object({ opt_in_status: v.boolean() });

/** The social login server: exchanges a provider's login for its own tokens, renews and revokes them. */
export function createSocialAuth(world: Surroundings) {
  const sessions = world.use(createSocialSessions);
  const providers = createProviders(world);
  // Keyed by user id, so the choice holds for all connections of a user. Someone who has never
  // chosen counts as not opted in.
  const optedIn = new Map<string, boolean>();

  // Sends the standard OAuth token request as a form. The provider's server compares
  // `code_verifier` with the challenge from the start of the login, and a refusal of any kind
  // becomes a 401 here.
  const redeem = async (exchange: v.InferOutput<typeof CodeSchema>, clientId: string): Promise<string> => {
    const answer = await fetch(`${await providers.open()}/token`, {
      method: 'POST',
      body: new URLSearchParams({ grant_type: 'authorization_code', client_id: clientId, ...exchange }),
    });
    if (!answer.ok) throw new RequestError(401, 'The provider does not know this login');
    return readInput(TokenSchema, await answer.json()).id_token;
  };
  const logIn = async ({ body }: BackendRequest) => {
    const { connection, nonce, client_id: clientId } = readInput(LoginSchema, body);
    const issuer = await providers.open();
    // A body with an `id_token` takes the short way. Any other body must hold a code, its verifier
    // and the return address, or `readInput` rejects it.
    const idToken = v.is(TokenSchema, body) ? body.id_token : await redeem(readInput(CodeSchema, body), clientId);
    // The keys come from the provider's own server, so a token signed by anyone else fails. So
    // does one made for another client or past its expiry, and each of these failures gives the
    // same 401.
    const { payload } = await jwtVerify(idToken, createRemoteJWKSet(new URL(`${issuer}/jwks`)), {
      issuer,
      audience: clientId,
    }).catch(() => {
      throw new RequestError(401, 'The provider has not signed this login');
    });
    // Refuse the answer of another login.
    if (payload.nonce !== nonce || !payload.sub?.startsWith(`${connection}:`)) {
      throw new RequestError(401, 'This is another login');
    }
    // The user id keeps the provider's prefix. `group` is the same for every connection of one
    // provider, while `connectionId` also names the platform.
    const identity = {
      userId: payload.sub,
      connectionId: `vornel-${connection}-android`,
      group: `vornel-${connection}`,
    };
    return { body: { ...(await sessions.open(identity)), user_id: payload.sub, account_name: payload.email } };
  };
  // Only an access token is accepted. A request without the header passes undefined on, which
  // `readSocialToken` refuses with a 401.
  const readUser = async ({ headers }: BackendRequest) =>
    (await readSocialToken(headers.authorization?.replace(/^Bearer /, ''), 'access')).userId;

  const normal = endpoints({
    'POST /login': logIn,
    /** The account sheet of the simulated phone. */
    'POST /phone-account': async ({ body }) => {
      const { name, nonce, client_id: clientId } = readInput(PhoneAccountSchema, body);
      return { body: { id_token: await providers.signForPhone({ name, clientId, nonce }) } };
    },
    'POST /refresh': async ({ body }) => ({
      body: await sessions.refresh(readInput(RefreshSchema, body).refresh_token),
    }),
    'POST /renew': ({ body }) => ({ body: sessions.renew(readInput(RevokeSchema, body).revoke_token) }),
    'POST /revoke': ({ body }) => {
      // A revoke token that is unknown or already used changes nothing and also gets a 204, so a
      // client may repeat the call.
      sessions.revoke(readInput(RevokeSchema, body).revoke_token);
      return { status: 204 };
    },
    'GET /marketing-opt-in': async (request) => ({
      body: { is_opt_in: optedIn.get(await readUser(request)) ?? false },
    }),
    'POST /marketing-opt-in': async (request) => {
      // The user is read first, so a request without a valid token gets its 401 before the body is
      // looked at.
      optedIn.set(await readUser(request), readInput(OptInSchema, request.body).opt_in_status);
      return { status: 204 };
    },
  });

  // `normal` and `brief-tokens` share one handler. The difference arises where tokens are issued:
  // the sessions ask for the current scenario and shorten the life of all but the `id` tokens.
  return {
    scenarios: {
      normal,
      /** Tokens that a login has given expire after two seconds. */
      'brief-tokens': normal,
      empty: () => ({ body: {} }),
      wrong: () => ({ body: { id_token: 7, access_token: '', refresh_token: null } }),
    },
    pages: endpoints({ 'GET /authorize': providers.drawPage, 'POST /authorize': providers.takeAnswer }),
    commands: {
      /** Logs a user in on a provider's page and returns the return address. Without a name the user cancels. */
      answerProvider: command({
        input: v.object({ url: v.string(), name: v.optional(v.string()) }),
        run: ({ url, name }) => {
          // The provider is the first label of the host name, so an address at
          // `google.example.com` is answered as `google`. An unknown label is refused by
          // `providers.answer`.
          const { hostname, searchParams } = new URL(url);
          return providers.answer(hostname.split('.')[0] ?? '', Object.fromEntries(searchParams), name);
        },
      }),
      /** Opens a session for a user without a login page. */
      openSession: command({
        input: v.object({ userId: v.string(), connectionId: v.string(), group: v.optional(v.string()) }),
        run: sessions.open,
      }),
      revokeAll: command({ input: v.object({}), run: sessions.revokeAll }),
      /** The users who agreed to marketing messages, by id. */
      readOptIns: command({ input: v.object({}), run: () => Object.fromEntries(optedIn) }),
    },
  } satisfies Backend;
}
