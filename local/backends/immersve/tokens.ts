/*
 * Issues, renews and ends pairs of access and refresh tokens for accounts. `open` creates a pair
 * through `#make`, which stores each token in a map with its account and expiry; `accountOf` and
 * `renew` look tokens up there. The stored record decides, not the token's contents, which are not
 * decoded here.
 */
import { randomBytes } from 'node:crypto';
import { RequestError } from '../../http';

const ACCESS_SECONDS = 3600;
const REFRESH_SECONDS = 30 * 86_400;

type Held = { accountId: string; expiresAt: number };

/** The sessions of cardholders. An access token contains its expiry, a refresh token is valid once. */
export class Tokens {
  readonly #access = new Map<string, Held>();
  readonly #refresh = new Map<string, Held>();

  constructor(readonly now: () => number) {}

  open(accountId: string) {
    return {
      accessToken: this.#make(this.#access, accountId, ACCESS_SECONDS),
      refreshToken: this.#make(this.#refresh, accountId, REFRESH_SECONDS),
      cardholderAccountId: accountId,
    };
  }

  renew(refreshToken: string) {
    const held = this.#refresh.get(refreshToken);
    // The token is deleted before the check, so a second use finds nothing and gets a 401. The
    // earlier access token stays valid until it expires.
    this.#refresh.delete(refreshToken);
    if (!held || held.expiresAt < this.now()) throw new RequestError(401, 'The refresh token is not valid');
    return this.open(held.accountId);
  }

  accountOf(authorization: string | undefined): string {
    const held = this.#access.get(authorization?.replace(/^Bearer /, '') ?? '');
    if (!held || held.expiresAt < this.now()) throw new RequestError(401, 'Unauthorized');
    return held.accountId;
  }

  /** Ends an account's access tokens, with `isRevoked` the refresh tokens too. */
  expire(accountId: string, isRevoked: boolean): void {
    for (const tokens of isRevoked ? [this.#access, this.#refresh] : [this.#access]) {
      for (const [token, held] of tokens) if (held.accountId === accountId) tokens.delete(token);
    }
  }

  #make(tokens: Map<string, Held>, accountId: string, seconds: number): string {
    const expiresAt = this.now() + seconds * 1000;
    // `exp` counts whole seconds while the map keeps milliseconds: an expiry at 5,400,900 ms
    // becomes 5400.
    const parts = [{ alg: 'none' }, { sub: accountId, exp: Math.floor(expiresAt / 1000) }];
    const encoded = parts.map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'));
    // The random last part keeps apart two tokens made for the same account in the same
    // millisecond.
    const token = [...encoded, randomBytes(24).toString('base64url')].join('.');
    tokens.set(token, { accountId, expiresAt });
    return token;
  }
}
