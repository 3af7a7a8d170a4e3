import type { IncomingHttpHeaders } from 'node:http';
import { jwtVerify, SignJWT } from 'jose';
import { RequestError } from '../../http';

// A fixed key: sessions in a browser survive a restart of the local back ends.
const KEY = new TextEncoder().encode('The local world signs its tokens with this key');

/** A 'dashboard' token opens the dashboard's login page, which issues a 'cli' token to the command line. */
export type TokenUse = 'access' | 'login' | 'dashboard' | 'cli';

/**
 * The profile that a request's bearer token belongs to; throws a 401 without a valid token. For every stand-in that
 * stores user data.
 */
export function requireProfile({ headers }: { headers: IncomingHttpHeaders }): Promise<string> {
  return readToken(/^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1], 'access');
}

// Uses the machine's clock, not the simulated one: the wallet checks the expiry against the machine's clock.

export function issueToken(subject: string, use: TokenUse, lifeSeconds: number): Promise<string> {
  return new SignJWT({ use })
    .setProtectedHeader({ alg: 'HS256' })
    .setSubject(subject)
    .setExpirationTime(new Date(Date.now() + lifeSeconds * 1000))
    .sign(KEY);
}

/** The subject of a valid token; throws a 401 for any other. */
export async function readToken(token: string | undefined, use: TokenUse): Promise<string> {
  try {
    const { payload } = await jwtVerify(token ?? '', KEY, { algorithms: ['HS256'] });
    if (payload.use === use && payload.sub) return payload.sub;
  } catch {
    // An unreadable token is refused below, like one of the wrong kind.
  }
  throw new RequestError(401, 'No valid bearer token');
}
