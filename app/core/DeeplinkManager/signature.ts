import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import { linksPublicKey } from '~/platform/build-settings';

export const VALID = 'valid';
export const INVALID = 'invalid';
export const MISSING = 'missing';
export type SignatureStatus = typeof VALID | typeof INVALID | typeof MISSING;

const PARAMETER = 'sig=';

export const hasSignature = (url: string) => splitSignature(url).signatures.length > 0;

/**
 * Checks the signature of a universal link. The makers of the app sign its exact text without the parameter `sig`,
 * which holds the signature in hex.
 */
export function verifyDeeplinkSignature(url: string): SignatureStatus {
  const { signed, signatures } = splitSignature(url);
  const [signature, ...others] = signatures;
  if (signature === undefined) return MISSING;
  // Upper-case digits are refused: they would make a second text with the same signature.
  if (!linksPublicKey || others.length > 0 || !/^[\da-f]{128}$/.test(signature)) return INVALID;
  return secp256k1.verify(signature, sha256(utf8ToBytes(signed)), linksPublicKey) ? VALID : INVALID;
}

function splitSignature(url: string): { signed: string; signatures: string[] } {
  const start = url.indexOf('?');
  if (start === -1) return { signed: url, signatures: [] };
  const parameters = url.slice(start + 1).split('&');
  const rest = parameters.filter((parameter) => !parameter.startsWith(PARAMETER));
  return {
    signed: url.slice(0, start) + (rest.length > 0 ? `?${rest.join('&')}` : ''),
    signatures: parameters.flatMap((parameter) =>
      parameter.startsWith(PARAMETER) ? [parameter.slice(PARAMETER.length)] : [],
    ),
  };
}
