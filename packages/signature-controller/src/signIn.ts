import type { SignInMessage } from './types';

const SIGN_IN_MESSAGE = new RegExp(
  [
    '^(?:([a-zA-Z][a-zA-Z0-9+.-]*)://)?(\\S+) wants you to sign in with your Ethereum account:',
    '\n(0x[0-9a-fA-F]{40})\n\n(?:(.+)\n)?\n?',
    'URI: (.+)\nVersion: (.+)\nChain ID: (\\d+)\nNonce: (.+)\nIssued At: (.+)',
    '(?:\nExpiration Time: (.+))?(?:\nNot Before: (.+))?(?:\nRequest ID: (.*))?',
    '(?:\nResources:((?:\n- .+)*))?\\s*$',
  ].join(''),
);

/** The fields of a text that is a sign-in message from its first letter to its last, so that they hide nothing. */
export function parseSignInMessage(text: string): SignInMessage | undefined {
  const found = SIGN_IN_MESSAGE.exec(text);
  if (!found) return undefined;
  const [, scheme, domain = '', address = '', statement, uri = '', version = '', chainId, ...rest] = found;
  const [nonce = '', issuedAt = '', expirationTime, notBefore, requestId, resources = ''] = rest;
  return {
    ...{ scheme, domain, address, statement, uri, version, nonce, issuedAt, expirationTime, notBefore, requestId },
    chainId: Number(chainId),
    resources: resources.split('\n- ').slice(1),
  };
}

/** Whether the message signs in at the site that asks. A port or a scheme counts where the message names one. */
export function isValidSIWEOrigin({ origin, siwe }: { origin?: string; siwe?: SignInMessage }): boolean {
  const site = splitAuthority(origin);
  const named = splitAuthority(siwe?.domain);
  if (!site || !named || site.host !== named.host) return false;
  if (siwe?.scheme && site.scheme && siwe.scheme.toLowerCase() !== site.scheme) return false;
  return !named.port || named.port === (site.port ?? (site.scheme === 'http' ? '80' : '443'));
}

function splitAuthority(text = '') {
  const found = /^(?:([a-z][a-z0-9+.-]*):\/\/)?([a-z0-9._-]+|\[[0-9a-f:]+\])(?::(\d+))?\/?$/.exec(text.toLowerCase());
  return found && { scheme: found[1], host: found[2], port: found[3] };
}
