import { KNOWN_NETWORKS } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { type Feed, type RefreshSignal, useFeedRefresh } from '~/components/UI/Trending';
import { getPictureOfNetwork, networkImages } from '~/images/networks';
import { buildSettings } from '~/platform/build-settings';
import { selectBrowserBookmarksWithType, selectBrowserHistoryWithType } from '~/selectors/browser';
import { describePage, matchesSiteQuery, normalizeUrlKey, type SiteData } from './siteTexts';

const MOST_RECENTS = 5;
/** Data on the phone needs no refetch. */
const refetch = async () => {};
type Options = { query?: string; refresh?: RefreshSignal };

/** The last visited sites, without duplicates. */
export function useBrowserRecentsSites(): SiteData[] {
  const history = useSelector(selectBrowserHistoryWithType);
  return useMemo(() => {
    const latest = new Map<string, SiteData>();
    for (const page of history) {
      if (latest.size === MOST_RECENTS) break;
      const key = page?.url && normalizeUrlKey(page.url);
      if (!key || latest.has(key)) continue;
      latest.set(key, { id: `browser-recent-${key}-${latest.size}`, ...describePage(page) });
    }
    return [...latest.values()];
  }, [history]);
}

export function useBrowserFavoritesSites(query = ''): SiteData[] {
  const bookmarks = useSelector(selectBrowserBookmarksWithType);
  const text = query.trim();
  return useMemo(() => {
    const sites = bookmarks
      .filter((bookmark) => bookmark?.url)
      .map((bookmark, index): SiteData => {
        const page = describePage(bookmark);
        return { id: `browser-favorite-${page.url}-${index}`, ...page, storedBookmarkUrl: bookmark.url };
      });
    return text ? sites.filter((site) => matchesSiteQuery(site, text)) : sites;
  }, [bookmarks, text]);
}

export function useRecentsFeed({ refresh }: Options = {}): Feed<SiteData> {
  useFeedRefresh(refresh, refetch);
  return { data: useBrowserRecentsSites(), isLoading: false, refetch };
}

export function useFavoritesFeed({ query, refresh }: Options = {}): Feed<SiteData> {
  useFeedRefresh(refresh, refetch);
  return { data: useBrowserFavoritesSites(query), isLoading: false, refetch };
}

const hubs = [
  ...KNOWN_NETWORKS.map((network) => ({ ...network, logoSource: getPictureOfNetwork(network) })),
  { hubPage: 'solana', name: 'Solana', logoSource: networkImages.solana },
];

const networkSites = hubs.flatMap(({ hubPage, name, logoSource }): SiteData[] => {
  if (!hubPage) return [];
  const url = `${buildSettings.webPortalUrl}/explore/networks/${hubPage}`;
  return [{ id: `network-${hubPage}`, name, url, displayUrl: `${name} Hub`, logoSource }];
});

/** Official pages about some networks. */
export const useNetworksFeed = (): Feed<SiteData> => ({ data: networkSites, isLoading: false, refetch });
