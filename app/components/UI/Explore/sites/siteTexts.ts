import type { ImageSourcePropType } from 'react-native';
import { getHost, prefixUrlWithProtocol, readSiteAddress } from '~/util/browser';

/** A site as the sections of Explore show it. */
export type SiteData = {
  id: string;
  name: string;
  url: string;
  displayUrl: string;
  /** Where the site has a picture in the app. */
  logoSource?: ImageSourcePropType;
  logoUrl?: string;
  /** A favourite's address as it is stored, by which it is found again. */
  storedBookmarkUrl?: string;
};

/** "app.example" for "https://www.app.example/swap?to=…". */
export const extractDisplayUrl = (url: string): string =>
  (getHost(prefixUrlWithProtocol(url.trim())) ?? url.trim()).replace(/^www\./, '');

/** The same with its path: "app.example/swap". */
export function extractFullDisplayUrl(url: string): string {
  const path = readSiteAddress(prefixUrlWithProtocol(url.trim()))?.path.replace(/[?#].*$/s, '') ?? '';
  return extractDisplayUrl(url) + path.replace(/\/$/, '');
}

/** Every word has to stand in the site's name or address. */
export function matchesSiteQuery({ name, url }: Pick<SiteData, 'name' | 'url'>, query: string): boolean {
  const text = `${name} ${url}`.toLowerCase();
  return query
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.includes(word));
}

/** What tells a recent site from another. The way a page was opened is no part of it. */
export function normalizeUrlKey(url: string): string {
  const site = readSiteAddress(prefixUrlWithProtocol(url.trim()));
  if (!site) return url;
  const path = site.path.replace(/[?#].*$/s, '').replace(/\/$/, '') || '/';
  return `${site.protocol}://${site.hostname}${site.port && `:${site.port}`}${path}`;
}

/** A page that was visited or kept, with what it is called. */
export function describePage({ name, url }: { name: string; url: string }): Omit<SiteData, 'id'> {
  const address = prefixUrlWithProtocol(url.trim());
  return { name: name.trim() || extractDisplayUrl(url), url: address, displayUrl: extractFullDisplayUrl(address) };
}
