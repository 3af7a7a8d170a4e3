import { isRecord, isSameAddress, tryParseJson } from '@nembra/primitives';
import { isValidSIWEOrigin, parseSignInMessage } from '@nembra/signature-controller';
import { base64urlnopad } from '@scure/base';
import { OWNERSHIP_STATEMENT } from '../baanx/delegation';
import { CardProviderError, CardProviderErrorCode } from '../errors';

/**
 * Lets through only a text that signs the account in at one of the sites: the issuer writes it, and a signed one would open
 * any other site that it names. The other issuer takes such a text of the same site for a proof of who owns an address.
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

/** When a token ends, in milliseconds, if it tells. */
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
