import { randomBytes } from 'node:crypto';
import { jwtVerify, SignJWT } from 'jose';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';

// Always the same, so that a session in a browser outlives the world that it was opened in.
const KEY = new TextEncoder().encode('The local server of social logins signs its tokens with this key');

const LIFE_SECONDS = { normal: 3600, brief: 2 };

/** A person at a provider. Connections of one group, such as a phone's and a browser's, mean the same person. */
export type SocialIdentity = { userId: string; connectionId: string; group?: string };

/** An 'id' token opens the key network, a 'metadata' token its store, an 'access' token this server. */
export type SocialTokenUse = 'id' | 'metadata' | 'access';

/** Each has a token of its own, which is good for nothing at the others. */
export const KEY_NODES = [1, 2, 3];
export const audienceOf = (node: number): string => `key-node:${node}`;

export type SocialTokens = {
  /** Serves all key nodes, for a wallet that asks for no more. */
  id_token: string;
  node_id_tokens: string[];
  access_token: string;
  metadata_access_token: string;
  refresh_token: string;
  revoke_token: string;
};

/** The open logins. Take them with `world.use(createSocialSessions)`. */
export function createSocialSessions(world: Surroundings) {
  const byRefreshToken = new Map<string, SocialIdentity>();
  const refreshTokenOf = new Map<string, string>();

  // By the machine's clock, not the world's: a token's age is between it and the wallet.
  const issue = ({ userId, connectionId, group }: SocialIdentity, use: SocialTokenUse, audience?: string) => {
    const life = world.scenarioOf('social-auth') === 'brief-tokens' ? LIFE_SECONDS.brief : LIFE_SECONDS.normal;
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
    /** What somebody gets whose login at a provider has been checked. */
    open: async (identity: SocialIdentity): Promise<SocialTokens> => ({
      ...(await issueTokens(identity)),
      ...openPair(identity),
    }),
    refresh: (refreshToken: string) => issueTokens(find(refreshToken)),
    /** A new pair; the old one serves until it is revoked. */
    renew: (revokeToken: string) => openPair(find(refreshTokenOf.get(revokeToken))),
    revoke(revokeToken: string): void {
      byRefreshToken.delete(refreshTokenOf.get(revokeToken) ?? '');
      refreshTokenOf.delete(revokeToken);
    },
    /** Ends every login, as a provider may. */
    revokeAll(): void {
      byRefreshToken.clear();
      refreshTokenOf.clear();
    },
  };
}

/** Whom the token names. Refused with 401 unless it is one of this use, and for nobody but `audience` if for anybody. */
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
    // Refused below, like a token of the wrong kind.
  }
  throw new RequestError(401, 'No valid token of a social login');
}
