/*
 * Keeps the browser's tabs, history, favicons and the sites the user has let through. Tabs get
 * their ids from a counter in the state, and activeTab refers to one of them or is null. History
 * and favicons are limited in size and lose their oldest entries first.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { BrowserState } from './types';

const MAX_HISTORY = 200;
const MAX_FAVICONS = 200;

const initialState: BrowserState = {
  tabs: [],
  activeTab: null,
  nextTabId: 1,
  history: [],
  whitelist: [],
  visitedDappsByHostname: {},
  favicons: {},
  isFullscreen: false,
};

export const browserReducer = createSliceReducer<BrowserState, CreatedActions<typeof import('~/actions/browser')>>(
  initialState,
  {
    // A page that is visited again moves to the end with its new name instead of appearing twice.
    // The 201st page pushes out the first.
    ADD_TO_BROWSER_HISTORY: ({ url, name }, { history }) => ({
      history: [...history.filter((page) => page.url !== url), { url, name }].slice(-MAX_HISTORY),
    }),
    ADD_TO_VIEWED_DAPP: ({ hostname }, { visitedDappsByHostname }) => ({
      visitedDappsByHostname: { ...visitedDappsByHostname, [hostname]: true },
    }),
    ADD_TO_BROWSER_WHITELIST: ({ url }, { whitelist }) => ({ whitelist: [...new Set([...whitelist, url])] }),
    CLEAR_BROWSER_HISTORY: () => ({ history: [], favicons: {}, whitelist: [] }),
    CLOSE_ALL_TABS: () => ({ tabs: [], activeTab: null }),
    // Closing the active tab selects no neighbour: activeTab becomes null until another action
    // sets it.
    CLOSE_TAB: ({ id }, { tabs, activeTab }) => ({
      tabs: tabs.filter((tab) => tab.id !== id),
      activeTab: activeTab === id ? null : activeTab,
    }),
    CREATE_NEW_TAB: ({ url, linkType, openedAt }, { tabs, nextTabId }) => ({
      tabs: [...tabs, { id: nextTabId, url, linkType, lastActiveAt: openedAt }],
      activeTab: nextTabId,
      nextTabId: nextTabId + 1,
    }),
    SET_ACTIVE_TAB: ({ id, openedAt }, { tabs, activeTab }) => ({
      // The tab can have been closed while its screenshot was taken.
      activeTab: tabs.some((tab) => tab.id === id) ? id : activeTab,
      tabs: tabs.map((tab) => (tab.id === id ? { ...tab, lastActiveAt: openedAt } : tab)),
    }),
    // Taking the origin out first puts it back at the end, so a refreshed icon counts as the
    // newest and is dropped last.
    STORE_FAVICON_URL: ({ origin, url }, { favicons: { [origin]: _, ...others } }) => ({
      favicons: Object.fromEntries([...Object.entries(others), [origin, url]].slice(-MAX_FAVICONS)),
    }),
    TOGGLE_FULLSCREEN: ({ isFullscreen }) => ({ isFullscreen }),
    UPDATE_TAB: ({ id, data }, { tabs }) => ({
      tabs: tabs.map((tab) => (tab.id === id ? { ...tab, ...data } : tab)),
    }),
    FORGET_BROWSER: (_, { nextTabId }) => ({ ...initialState, nextTabId }),
  },
);
