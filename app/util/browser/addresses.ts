import { environmentKind } from '~/platform/build-settings';
import { toPunycodeURL } from '~/util/punycode';

/** The search engines to choose from. A question is appended. */
export const SEARCH_ENGINES: Readonly<Record<string, string>> = {
  Brave: 'https://search.brave.com/search?q=',
  DuckDuckGo: 'https://duckduckgo.com/?q=',
  Google: 'https://www.google.com/search?q=',
};

export type SiteAddress = { protocol: 'http' | 'https'; hostname: string; port: string; path: string };

const DEFAULT_PORTS = { http: '80', https: '443' };

/**
 * Reads a web address as a page's own browser does. The phone's `URL` takes what stands before an "@" in the path for a
 * name, so that any page could pass for another.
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

/** Of a web page only. */
export function getOrigin(address: string): string | undefined {
  const site = readSiteAddress(address);
  return site && originOf(site);
}

/** How a site is called: its host as it travels, with a port that is not the usual one. */
export function getHost(address: string): string | undefined {
  return getOrigin(address)?.replace(/^https?:\/\//, '');
}

const originOf = ({ protocol, hostname, port }: SiteAddress) => `${protocol}://${hostname}${port ? `:${port}` : ''}`;

// Only the developer's own machine serves pages without encryption, and at any port.
const isOwnMachine = ({ hostname }: SiteAddress) =>
  environmentKind === 'local' && /^(localhost|127\.0\.0\.1|.+\.localhost)$/.test(hostname);

/** The address with a protocol, unchanged where it has one. */
export function prefixUrlWithProtocol(address: string, protocol = 'https'): string {
  return /^[a-z][a-z\d+.-]*:\/\//i.test(address) ? address : `${protocol}://${address}`;
}

/** A page's address as a stranger gives it, such as in a link: encrypted, at the usual port. Nothing for what is none. */
export function toSecurePageUrl(address: string): string | undefined {
  const site = readSiteAddress(prefixUrlWithProtocol(address));
  if (!site) return undefined;
  return (isOwnMachine(site) ? originOf(site) : `https://${site.hostname}`) + site.path;
}

/** Whether a page asks for another port than the usual one, behind which mostly something else than a site listens. */
export function isDisallowedExplicitPort(address: string): boolean {
  const site = readSiteAddress(address);
  return site !== undefined && site.port !== '' && !isOwnMachine(site);
}

/** Makes harmless what someone has typed or pasted. A script would run in the page that is open. */
export function sanitizeUrlInput(text: string): string {
  // A browser passes over these signs wherever they stand in a scheme.
  const plain = text.replace(/\p{Cc}/gu, '').trim();
  return /^javascript:/i.test(plain) ? '' : plain.replaceAll("'", '%27');
}

const SITE_NAME = /^([^\s/?#@:\\]+\.[^\s/?#@:.\d\\][^\s/?#@:.\\]*|localhost|(\d{1,3}\.){3}\d{1,3})(:\d+)?([/?#]|$)/i;

/** What a typed text leads to: the page that it names, or else a search for it. Nothing where there is no text. */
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
 * The address under which a page is remembered: one that came by a name keeps the name, wherever its contents lie now.
 * `names` has for each name what its contents are called at a gateway.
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

/** The address with these values for its site, in place of any that it has under their names. */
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
