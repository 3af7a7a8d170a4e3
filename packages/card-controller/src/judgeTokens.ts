import { correctedNow } from '@nembra/controller-host';
import type { CardTokenSet, CardTokenVerdict } from './records';

/** Tokens that expire within this time are renewed first. */
const RENEWAL_MS = 60_000;

/** Whether the session's tokens can be used. Tokens without an expiry are used until they are refused. */
export function judgeTokens(tokens: CardTokenSet): CardTokenVerdict {
  const { accessTokenExpiresAt, refreshTokenExpiresAt, refreshToken } = tokens;
  const now = correctedNow();
  if (!accessTokenExpiresAt || accessTokenExpiresAt - RENEWAL_MS > now) return 'valid';
  if (refreshToken && (!refreshTokenExpiresAt || refreshTokenExpiresAt > now)) return 'needs_refresh';
  return accessTokenExpiresAt > now ? 'valid' : 'expired';
}
