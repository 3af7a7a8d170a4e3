import type { BrowserTabRecord } from '~/reducers/browser/types';

export const BrowserActionTypes = {
  ADD_TO_VIEWED_DAPP: 'ADD_TO_VIEWED_DAPP',
  TOGGLE_FULLSCREEN: 'TOGGLE_FULLSCREEN',
} as const;

export const addToHistory = ({ url, name }: { url: string; name: string }) =>
  ({ type: 'ADD_TO_BROWSER_HISTORY', url, name }) as const;
export const addToViewedDapp = (hostname: string) =>
  ({ type: BrowserActionTypes.ADD_TO_VIEWED_DAPP, hostname }) as const;
/** Adds a site that the user opened despite its warning. */
export const addToWhitelist = (url: string) => ({ type: 'ADD_TO_BROWSER_WHITELIST', url }) as const;
export const clearHistory = (metricsEnabled: boolean, marketingEnabled: boolean) =>
  ({ type: 'CLEAR_BROWSER_HISTORY', id: Date.now(), metricsEnabled, marketingEnabled }) as const;
export const closeAllTabs = () => ({ type: 'CLOSE_ALL_TABS' }) as const;
export const closeTab = (id: number) => ({ type: 'CLOSE_TAB', id }) as const;
/** Opens a new tab and selects it. */
export const createNewTab = (url?: string, linkType?: string) =>
  ({ type: 'CREATE_NEW_TAB', url, linkType, openedAt: Date.now() }) as const;
export const setActiveTab = (id: number) => ({ type: 'SET_ACTIVE_TAB', id, openedAt: Date.now() }) as const;
export const storeFavicon = ({ origin, url }: { origin: string; url: string }) =>
  ({ type: 'STORE_FAVICON_URL', origin, url }) as const;
export const toggleFullscreen = (isFullscreen: boolean) =>
  ({ type: BrowserActionTypes.TOGGLE_FULLSCREEN, isFullscreen }) as const;
export const updateTab = (id: number, data: Partial<Omit<BrowserTabRecord, 'id'>>) =>
  ({ type: 'UPDATE_TAB', id, data }) as const;
/** Clears tabs, history, visited sites and bookmarks. */
export const forgetBrowser = () => ({ type: 'FORGET_BROWSER' }) as const;
