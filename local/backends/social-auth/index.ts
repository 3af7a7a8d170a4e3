import * as v from 'valibot';
import { type Backend, command, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { createSocialSessions } from './tokens';

export { createSocialSessions, readSocialToken, type SocialIdentity, type SocialTokens } from './tokens';

const RefreshSchema = v.object({ connection: v.string(), refresh_token: v.string() });
const RevokeSchema = v.object({ connection: v.string(), revoke_token: v.string() });

/** Turns a login at a provider into tokens of its own, renews and revokes them. */
export function createSocialAuth(world: Surroundings) {
  const sessions = world.use(createSocialSessions);
  const normal = endpoints({
    'POST /refresh': async ({ body }) => ({
      body: await sessions.refresh(readInput(RefreshSchema, body).refresh_token),
    }),
    'POST /renew': ({ body }) => ({ body: sessions.renew(readInput(RevokeSchema, body).revoke_token) }),
    'POST /revoke': ({ body }) => {
      sessions.revoke(readInput(RevokeSchema, body).revoke_token);
      return { status: 204 };
    },
  });

  return {
    scenarios: {
      normal,
      /** Tokens that live two seconds. */
      'brief-tokens': normal,
      empty: () => ({ body: {} }),
      wrong: () => ({ body: { id_token: 7, access_token: '', refresh_token: null } }),
    },
    commands: {
      /** The tokens of somebody who has logged in at a provider. */
      openSession: command({
        input: v.object({ userId: v.string(), connectionId: v.string(), group: v.optional(v.string()) }),
        run: sessions.open,
      }),
      revokeAll: command({ input: v.object({}), run: sessions.revokeAll }),
    },
  } satisfies Backend;
}
