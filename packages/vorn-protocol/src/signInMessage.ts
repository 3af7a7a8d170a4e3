import { areAddressesEqual } from '@nembra/primitives';
import { isDateTime } from './fields';
import { invalidVornField } from './VornApiError';

/** Matches a complete EIP-4361 message, so that no other text can be added before or after it. */
const MESSAGE = new RegExp(
  [
    '^(?:https?://)?(\\S+) wants you to sign in with your Ethereum account:\\n',
    '(0x[0-9a-fA-F]{40})\\n\\n',
    '(?:[ -~]+\\n)?\\n?',
    'URI: https?://([^\\s/?#]+)\\S*\\n',
    'Version: 1\\n',
    'Chain ID: (\\d+)\\n',
    'Nonce: [a-zA-Z0-9]{8,}\\n',
    'Issued At: (\\S+)',
    '(?:\\nExpiration Time: (\\S+))?',
    '(?:\\nNot Before: (\\S+))?',
    '(?:\\nRequest ID: \\S*)?',
    '(?:\\nResources:(?:\\n- \\S+)*)?$',
  ].join(''),
);

export type VornSignInContext = {
  /** The back end's host, with its port if there is one. */
  domain: string;
  wallet: string;
  chainId: number;
};

/**
 * The message is signed without asking the user, so any other text must be refused: it could be a sign-in or an order
 * elsewhere.
 */
export function requireVornSignInMessage(message: string, expected: VornSignInContext): void {
  const [, domain, wallet, uriDomain, chainId, ...times] = MESSAGE.exec(message) ?? [];
  const isExpected =
    [domain, uriDomain].every((name) => name?.toLowerCase() === expected.domain.toLowerCase()) &&
    areAddressesEqual(wallet, expected.wallet) &&
    chainId === String(expected.chainId) &&
    times.every((time) => time === undefined || isDateTime(time));
  if (!isExpected) throw invalidVornField('SIWE message');
}
