import { correctedNow } from '@nembra/controller-host';
import { base64urlnopad } from '@scure/base';

type TokenTimes = { exp: number; iat: number };

/** Decodes a token's payload without checking its signature. */
export function decodeJWTToken(token: string): TokenTimes {
  const [, payload = ''] = token.split('.');
  const { exp, iat } = Object(JSON.parse(new TextDecoder().decode(base64urlnopad.decode(payload))));
  if (!Number.isFinite(exp) || !Number.isFinite(iat)) throw new Error('The token does not say how long it lives');
  return { exp, iat };
}

/** Whether a token is in the last tenth of its lifetime, or has expired. */
export function isTokenNearExpiry(exp: number, iat: number): boolean {
  return exp - correctedNow() / 1000 <= (exp - iat) / 10;
}

/** Also true for an invalid token. */
export function isExpired(token: string | undefined): boolean {
  try {
    const { exp, iat } = decodeJWTToken(token ?? '');
    return isTokenNearExpiry(exp, iat);
  } catch {
    return true;
  }
}
