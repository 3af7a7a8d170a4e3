import { isRecord, isSameAddress, tryParseJson } from '@nembra/primitives';
import { isValidSIWEOrigin, parseSignInMessage } from '@nembra/signature-controller';
import { base64urlnopad } from '@scure/base';
import { OWNERSHIP_STATEMENT } from '../baanx/delegation';
import { CardProviderError, CardProviderErrorCode } from '../errors';

/**
 * Throws unless the text signs this account in at one of the given sites. The issuer writes the text, and a signed one
 * could open any other site that it names. The ownership statement is refused too: the other issuer would accept it as
 * a proof of the address.
 */
export function requireOwnSignIn(message: string, { address, sites }: { address: string; sites: readonly string[] }) {
  const siwe = parseSignInMessage(message);
  const isOurs =
    siwe !== undefined &&
    isSameAddress(siwe.address, address) &&
    siwe.statement !== OWNERSHIP_STATEMENT &&
    sites.some((site) => isValidSIWEOrigin({ origin: toOrigin(site), siwe }));
  if (isOurs) return;
  throw new CardProviderError(
    CardProviderErrorCode.Unknown,
    'The card issuer asks for a signature that is not a sign-in',
  );
}

/** When a token expires, in milliseconds. Null if it does not say. */
export function decodeJwtExpiryMs(token: string): number | null {
  try {
    const [, payload = ''] = token.split('.');
    const bytes = base64urlnopad.decode(payload.replace(/=+$/, '').replaceAll('+', '-').replaceAll('/', '_'));
    const claims = tryParseJson(new TextDecoder().decode(bytes));
    return isRecord(claims) && typeof claims.exp === 'number' ? claims.exp * 1000 : null;
  } catch {
    return null;
  }
}

const toOrigin = (url: string) => /^https?:\/\/[^/]+/i.exec(url)?.[0];
