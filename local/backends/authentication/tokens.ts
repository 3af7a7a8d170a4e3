import type { IncomingHttpHeaders } from 'node:http';
import { jwtVerify, SignJWT } from 'jose';
import { RequestError } from '../../http';

// Always the same, so that a session in a browser outlives the world that it was opened in.
const KEY = new TextEncoder().encode('The local world signs its tokens with this key');

/** A 'dashboard' token opens the dashboard's login page once, a 'cli' token is what the command line gets there. */
export type TokenUse = 'access' | 'login' | 'dashboard' | 'cli';

/**
 * The profile that a request speaks for, by its bearer token; without a valid one the request is refused with 401. For
 * every stand-in that keeps something for a user.
 */
export function requireProfile({ headers }: { headers: IncomingHttpHeaders }): Promise<string> {
  return readToken(/^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1], 'access');
}

// By the machine's clock, not the world's: a token's age is between it and the wallet, whose clock never moves.

export function issueToken(subject: string, use: TokenUse, lifeSeconds: number): Promise<string> {
  return new SignJWT({ use })
    .setProtectedHeader({ alg: 'HS256' })
    .setSubject(subject)
    .setExpirationTime(new Date(Date.now() + lifeSeconds * 1000))
    .sign(KEY);
}

/** Whom the token names. */
export async function readToken(token: string | undefined, use: TokenUse): Promise<string> {
  try {
    const { payload } = await jwtVerify(token ?? '', KEY, { algorithms: ['HS256'] });
    if (payload.use === use && payload.sub) return payload.sub;
  } catch {
    // Refused below, like a token of the wrong kind.
  }
  throw new RequestError(401, 'No valid bearer token');
}
