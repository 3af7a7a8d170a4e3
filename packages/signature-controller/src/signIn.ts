import { findSignInNames, isSafeChainId } from '@nembra/primitives';
import type { SignInMessage, SignInSite } from './types';

const SENTENCE = ' wants you to sign in with your Ethereum account:';
/** The developer's own machine, where no attacker can intercept the connection. */
const LOCAL_HOSTS: readonly unknown[] = ['localhost', '127.0.0.1', '[::1]'];

/**
 * The fields of a text that is completely a sign-in message (EIP-4361), so that no other text is hidden in it. It is
 * parsed line by line, since a single regular expression could take seconds for a malicious text.
 */
export function parseSignInMessage(text: string): SignInMessage | undefined {
  const [header = '', address = '', gap, ...lines] = text.trimEnd().split('\n');
  const site = header.slice(0, -SENTENCE.length);
  if (!header.endsWith(SENTENCE) || !/^\S+$/.test(site) || !/^0x[0-9a-fA-F]{40}$/.test(address) || gap !== '') {
    return undefined;
  }
  const take = (start: string) => (lines[0]?.startsWith(start) ? lines.shift()?.slice(start.length) : undefined);
  const statement = lines[0]?.startsWith('URI: ') ? undefined : lines.shift() || undefined;
  if (lines[0] === '') lines.shift();
  const [uri, version, chainId, nonce] = [take('URI: '), take('Version: '), take('Chain ID: '), take('Nonce: ')];
  const [issuedAt, expirationTime, notBefore] = [take('Issued At: '), take('Expiration Time: '), take('Not Before: ')];
  const requestId = take('Request ID:')?.trimStart();
  const listed = lines[0] === 'Resources:' ? lines.splice(0).slice(1) : [];

  // The version is not shown, so only one value is allowed.
  if (!uri || version !== '1' || !/^\d+$/.test(chainId ?? '') || !isSafeChainId(chainId) || !nonce || !issuedAt) {
    return undefined;
  }
  if (lines.length > 0 || !listed.every((line) => line.startsWith('- '))) return undefined;
  return {
    ...toSite(site),
    ...{ address, statement, uri, version, nonce, issuedAt, expirationTime, notBefore, requestId },
    chainId: Number(chainId),
    resources: listed.map((line) => line.slice(2)),
  };
}

/** Every site at which a text might sign in, even if it is malformed. */
export function findSignInSites(text: string): SignInSite[] {
  return findSignInNames(text).map(toSite);
}

/**
 * Whether the message signs in at the requesting site. A site without a scheme or port means "https" and its default
 * port: over "http" an attacker could pose as the same host, and another port may belong to another service.
 */
export function isValidSIWEOrigin({ origin, siwe }: { origin?: string; siwe?: SignInSite }): boolean {
  const site = splitAuthority(origin);
  const named = splitAuthority(siwe?.domain);
  if (!site || !named || site.host !== named.host) return false;
  const isLocal = LOCAL_HOSTS.includes(site.host);
  const scheme = siwe?.scheme?.toLowerCase() ?? (isLocal ? site.scheme : 'https');
  if (site.scheme && scheme !== site.scheme) return false;
  const usualPort = scheme === 'http' ? '80' : '443';
  return (isLocal && !named.port) || (named.port ?? usualPort) === (site.port ?? usualPort);
}

function toSite(name: string): SignInSite {
  const [start = '', scheme] = /^([a-z][a-z0-9+.-]*):\/\//i.exec(name) ?? [];
  return { scheme, domain: name.slice(start.length) };
}

function splitAuthority(text = '') {
  const found = /^(?:([a-z][a-z0-9+.-]*):\/\/)?([a-z0-9._-]+|\[[0-9a-f:]+\])(?::(\d+))?\/?$/.exec(text.toLowerCase());
  return found && { scheme: found[1], host: found[2], port: found[3] };
}
