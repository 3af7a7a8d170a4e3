import type { ImageSourcePropType } from 'react-native';
import { getHost, prefixUrlWithProtocol, readSiteAddress } from '~/util/browser';

/** A site in the sections of Explore. */
export type SiteData = {
  id: string;
  name: string;
  url: string;
  displayUrl: string;
  /** For sites whose image is bundled with the app. */
  logoSource?: ImageSourcePropType;
  logoUrl?: string;
  /** A bookmark's URL as it is stored, to find it again. */
  storedBookmarkUrl?: string;
};

/** "app.example" for "https://www.app.example/swap?to=…". */
export const extractDisplayUrl = (url: string): string =>
  (getHost(prefixUrlWithProtocol(url.trim())) ?? url.trim()).replace(/^www\./, '');

/** Like `extractDisplayUrl`, with the path: "app.example/swap". */
export function extractFullDisplayUrl(url: string): string {
  const path = readSiteAddress(prefixUrlWithProtocol(url.trim()))?.path.replace(/[?#].*$/s, '') ?? '';
  return extractDisplayUrl(url) + path.replace(/\/$/, '');
}

/** Whether every word of the query is in the site's name or URL. */
export function matchesSiteQuery({ name, url }: Pick<SiteData, 'name' | 'url'>, query: string): boolean {
  const text = `${name} ${url}`.toLowerCase();
  return query
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.includes(word));
}

/** Identifies a recent site, without its query and fragment. */
export function normalizeUrlKey(url: string): string {
  const site = readSiteAddress(prefixUrlWithProtocol(url.trim()));
  if (!site) return url;
  const path = site.path.replace(/[?#].*$/s, '').replace(/\/$/, '') || '/';
  return `${site.protocol}://${site.hostname}${site.port && `:${site.port}`}${path}`;
}

/** Name and URL of a visited or bookmarked page. */
export function describePage({ name, url }: { name: string; url: string }): Omit<SiteData, 'id'> {
  const address = prefixUrlWithProtocol(url.trim());
  return { name: name.trim() || extractDisplayUrl(url), url: address, displayUrl: extractFullDisplayUrl(address) };
}
