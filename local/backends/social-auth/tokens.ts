import { randomBytes } from 'node:crypto';
import { jwtVerify, SignJWT } from 'jose';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';

// A fixed key: sessions in a browser survive a restart of the local back ends.
const KEY = new TextEncoder().encode('The local server of social logins signs its tokens with this key');

const LIFE_SECONDS = { normal: 3600, brief: 2 };

/** A user at a provider. Connections of one group, such as a phone's and a browser's, belong to the same user. */
export type SocialIdentity = { userId: string; connectionId: string; group?: string };

/** An 'id' token opens the key network, a 'metadata' token its store, an 'access' token this server. */
export type SocialTokenUse = 'id' | 'metadata' | 'access';

/** The key nodes. Each accepts only tokens made for it. */
export const KEY_NODES = [1, 2, 3];
export const audienceOf = (node: number): string => `key-node:${node}`;

export type SocialTokens = {
  /** A token for all key nodes, for older wallets. */
  id_token: string;
  node_id_tokens: string[];
  access_token: string;
  metadata_access_token: string;
  refresh_token: string;
  revoke_token: string;
};

/** The open sessions. Get them by `world.use(createSocialSessions)`. */
export function createSocialSessions(world: Surroundings) {
  const byRefreshToken = new Map<string, SocialIdentity>();
  const refreshTokenOf = new Map<string, string>();

  // Uses the machine's clock, not the simulated one: the wallet checks the expiry against the machine's clock.
  const issue = ({ userId, connectionId, group }: SocialIdentity, use: SocialTokenUse, audience?: string) => {
    // A login uses its 'id' tokens at once. If these were brief too, it would fail on a busy machine.
    const isBrief = world.scenarioOf('social-auth') === 'brief-tokens' && use !== 'id';
    const life = isBrief ? LIFE_SECONDS.brief : LIFE_SECONDS.normal;
    return new SignJWT({ use, connection: connectionId, group, ...(audience && { aud: audience }) })
      .setProtectedHeader({ alg: 'HS256' })
      .setSubject(userId)
      .setIssuedAt()
      .setExpirationTime(new Date(Date.now() + life * 1000))
      .sign(KEY);
  };
  const issueTokens = async (identity: SocialIdentity) => ({
    id_token: await issue(identity, 'id'),
    node_id_tokens: await Promise.all(KEY_NODES.map((node) => issue(identity, 'id', audienceOf(node)))),
    access_token: await issue(identity, 'access'),
    metadata_access_token: await issue(identity, 'metadata'),
  });
  const openPair = (identity: SocialIdentity) => {
    const [refresh, revoke] = [randomBytes(24).toString('hex'), randomBytes(24).toString('hex')];
    byRefreshToken.set(refresh, identity);
    refreshTokenOf.set(revoke, refresh);
    return { refresh_token: refresh, revoke_token: revoke };
  };
  const find = (refreshToken: string | undefined): SocialIdentity => {
    const identity = byRefreshToken.get(refreshToken ?? '');
    if (!identity) throw new RequestError(401, 'No such login is open');
    return identity;
  };

  return {
    /** Issues tokens to a user whose login has been checked. */
    open: async (identity: SocialIdentity): Promise<SocialTokens> => ({
      ...(await issueTokens(identity)),
      ...openPair(identity),
    }),
    refresh: (refreshToken: string) => issueTokens(find(refreshToken)),
    /** Issues a new pair of tokens. The old one stays valid until it is revoked. */
    renew: (revokeToken: string) => openPair(find(refreshTokenOf.get(revokeToken))),
    revoke(revokeToken: string): void {
      byRefreshToken.delete(refreshTokenOf.get(revokeToken) ?? '');
      refreshTokenOf.delete(revokeToken);
    },
    /** Ends all sessions, as a provider can. */
    revokeAll(): void {
      byRefreshToken.clear();
      refreshTokenOf.clear();
    },
  };
}

/** The user of a token. Throws a 401 for a token with another use, or for another audience. */
export async function readSocialToken(
  token: string | undefined,
  use: SocialTokenUse,
  audience?: string,
): Promise<SocialIdentity> {
  try {
    const { payload } = await jwtVerify(token ?? '', KEY, { algorithms: ['HS256'] });
    const { sub: userId, connection, group } = payload;
    const isForReader = payload.aud === undefined || payload.aud === audience;
    if (payload.use === use && isForReader && userId && typeof connection === 'string') {
      return { userId, connectionId: connection, ...(typeof group === 'string' && { group }) };
    }
  } catch {
    // An unreadable token is refused below, like one of the wrong kind.
  }
  throw new RequestError(401, 'No valid token of a social login');
}
