import type { RootState } from '~/store/types';
import { createDeepEqualSelector } from './createDeepEqualSelector';

export const selectBrowserTabs = (state: RootState) => state.browser.tabs;
export const getActiveTabId = (state: RootState) => state.browser.activeTab;
export const selectBrowserHistory = (state: RootState) => state.browser.history;
export const selectBrowserTabCount = (state: RootState) => state.browser.tabs.length;
export const selectSearchEngine = (state: RootState) => state.settings.searchEngine;
export const selectBrowserFullscreen = (state: RootState) => state.browser.isFullscreen;
export const selectBookmarks = (state: RootState) => state.bookmarks;

export const getActiveTabUrl = ({ browser }: RootState): string | undefined =>
  browser.tabs.find(({ id }) => id === browser.activeTab)?.url;

/** The visited pages for a list of results, newest first. */
export const selectBrowserHistoryWithType = createDeepEqualSelector([selectBrowserHistory], (history) =>
  history.map((page) => ({ ...page, category: 'recents' as const })).reverse(),
);
export const selectBrowserBookmarksWithType = createDeepEqualSelector([selectBookmarks], (bookmarks) =>
  bookmarks.map((bookmark) => ({ ...bookmark, category: 'favorites' as const })),
);
/** The URLs of the sites' favicons, by origin. */
export const selectFavicons = (state: RootState) => state.browser.favicons;
