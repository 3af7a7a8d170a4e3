import { environmentKind } from '~/platform/build-settings';
import { toPunycodeURL } from '~/util/punycode';

/** The search engines that the user can choose from. The search text is appended to the URL. */
export const SEARCH_ENGINES: Readonly<Record<string, string>> = {
  Brave: 'https://search.brave.com/search?q=',
  DuckDuckGo: 'https://duckduckgo.com/?q=',
  Google: 'https://www.google.com/search?q=',
};

export type SiteAddress = { protocol: 'http' | 'https'; hostname: string; port: string; path: string };

const DEFAULT_PORTS = { http: '80', https: '443' };

/**
 * Parses a web address as a browser does. The phone's `URL` reads text before an "@" in the path as a user name, so a
 * page could pose as another site.
 */
export function readSiteAddress(address: string): SiteAddress | undefined {
  const [, scheme = '', authority = '', path = ''] = /^(https?):\/\/([^/?#\\]*)([\s\S]*)$/i.exec(address.trim()) ?? [];
  const host = authority.slice(authority.lastIndexOf('@') + 1);
  const [, name = '', port = ''] = /^(\[[\da-f:.]+\]|[^\s:[\]%]+)(?::(\d{0,5}))?$/i.exec(host) ?? [];
  if (!name) return undefined;
  const protocol = scheme.toLowerCase() as SiteAddress['protocol'];
  const hostname = toPunycodeURL(name).toLowerCase();
  return { protocol, hostname, port: port === DEFAULT_PORTS[protocol] ? '' : port, path: path || '/' };
}

/** The origin of a web page; undefined for any other address. */
export function getOrigin(address: string): string | undefined {
  const site = readSiteAddress(address);
  return site && originOf(site);
}

/** The host of a web page in punycode, with its port unless that is the default one. */
export function getHost(address: string): string | undefined {
  return getOrigin(address)?.replace(/^https?:\/\//, '');
}

const originOf = ({ protocol, hostname, port }: SiteAddress) => `${protocol}://${hostname}${port ? `:${port}` : ''}`;

// Only local builds load pages from localhost, which may use http and any port.
const isOwnMachine = ({ hostname }: SiteAddress) =>
  environmentKind === 'local' && /^(localhost|127\.0\.0\.1|.+\.localhost)$/.test(hostname);

export function prefixUrlWithProtocol(address: string, protocol = 'https'): string {
  return /^[a-z][a-z\d+.-]*:\/\//i.test(address) ? address : `${protocol}://${address}`;
}

/**
 * Makes the address of a page from an untrusted source, such as a link, use https and the default port. Undefined for
 * an invalid address.
 */
export function toSecurePageUrl(address: string): string | undefined {
  const site = readSiteAddress(prefixUrlWithProtocol(address));
  if (!site) return undefined;
  return (isOwnMachine(site) ? originOf(site) : `https://${site.hostname}`) + site.path;
}

/** Whether an address names a port other than the default one. Services other than websites mostly listen there. */
export function isDisallowedExplicitPort(address: string): boolean {
  const site = readSiteAddress(address);
  return site !== undefined && site.port !== '' && !isOwnMachine(site);
}

/**
 * Removes control characters and `javascript:` addresses from typed or pasted text. Such a script would run in the open
 * page.
 */
export function sanitizeUrlInput(text: string): string {
  // Browsers ignore control characters within a scheme.
  const plain = text.replace(/\p{Cc}/gu, '').trim();
  return /^javascript:/i.test(plain) ? '' : plain.replaceAll("'", '%27');
}

const SITE_NAME = /^([^\s/?#@:\\]+\.[^\s/?#@:.\d\\][^\s/?#@:.\\]*|localhost|(\d{1,3}\.){3}\d{1,3})(:\d+)?([/?#]|$)/i;

/**
 * The address that a typed text opens: the page that it names, else a search for the text. Undefined for an empty text.
 */
export function toPageUrl(typed: string, searchEngine: string): string | undefined {
  const text = sanitizeUrlInput(typed);
  if (!text) return undefined;
  const local = readSiteAddress(`http://${text}`);
  const address = /^https?:\/\//i.test(text)
    ? text
    : SITE_NAME.test(text) && prefixUrlWithProtocol(text, local && isOwnMachine(local) ? 'http' : 'https');
  const site = address && !/\s/.test(address) && readSiteAddress(address);
  if (site) return originOf(site) + site.path;
  return (SEARCH_ENGINES[searchEngine] ?? SEARCH_ENGINES.Brave) + encodeURIComponent(text.replaceAll('%27', "'"));
}

/**
 * The address to store and show for a page: if an ENS name led to it, the name replaces the gateway's address. `names`
 * maps each ENS name to the id of its contents at the gateway.
 */
export function getMaskedUrl(url: string, names: ReadonlyMap<string, string>): string {
  const site = readSiteAddress(url);
  for (const [name, id] of names) {
    if (site?.hostname.startsWith(`${id.toLowerCase()}.`)) return `https://${name}${site.path}`;
    const [, kind, found, path] = /^\/(ipfs|ipns|bzz)\/([^/?#]+)(.*)$/.exec(site?.path ?? '') ?? [];
    if (kind && found === id) return `https://${name}${path || '/'}`;
  }
  return url;
}

/** Sets these query parameters in an address, and replaces existing ones of the same name. */
export function buildPortfolioUrl(baseUrl: string, params: Record<string, string | boolean | undefined>): string {
  const [page = '', ...fragment] = baseUrl.split('#');
  const [path = '', ...query] = page.split('?');
  const kept = query
    .join('?')
    .split('&')
    .filter((pair) => pair && !(pair.split('=', 1)[0]! in params));
  const added = Object.entries(params).flatMap(([name, value]) =>
    value === undefined ? [] : [`${encodeURIComponent(name)}=${encodeURIComponent(value)}`],
  );
  const pairs = [...kept, ...added];
  return [pairs.length > 0 ? `${path}?${pairs.join('&')}` : path, ...fragment].join('#');
}
