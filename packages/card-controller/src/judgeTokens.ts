import { correctedNow } from '@nembra/controller-host';
import type { CardTokenSet, CardTokenVerdict } from './records';

/** A token that ends so soon is renewed first. */
const RENEWAL_MS = 60_000;

/** Whether a session can go on as it is. Tokens that tell no end are used until they are refused. */
export function judgeTokens(tokens: CardTokenSet): CardTokenVerdict {
  const { accessTokenExpiresAt, refreshTokenExpiresAt, refreshToken } = tokens;
  const now = correctedNow();
  if (!accessTokenExpiresAt || accessTokenExpiresAt - RENEWAL_MS > now) return 'valid';
  if (refreshToken && (!refreshTokenExpiresAt || refreshTokenExpiresAt > now)) return 'needs_refresh';
  return accessTokenExpiresAt > now ? 'valid' : 'expired';
}
