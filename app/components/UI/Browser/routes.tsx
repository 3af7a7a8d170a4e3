/*
 * Declares the browser's navigation: one stack that holds the browser and its asset screens, and
 * separate tables for a full screen and a sheet. The tables map route names to component getters,
 * for a navigator elsewhere to include.
 */
import { TokenDetails } from '~/components/UI/TokenDetails';
import { RouteNames } from '~/navigation/routes';
import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { AddBookmark } from './AddBookmark';
import { AssetLoader } from './AssetLoader';
import { MemoConnectedBrowser } from './Browser';
import { MaxBrowserTabsModal } from './tabs/MaxBrowserTabsModal';

export const BrowserFlow = createStack({
  [RouteNames.BROWSER.VIEW]: { getComponent: () => MemoConnectedBrowser },
  [RouteNames.BROWSER.ASSET_LOADER]: {
    getComponent: () => AssetLoader,
    options: { animation: 'none', presentation: 'modal' },
  },
  [RouteNames.BROWSER.ASSET_VIEW]: {
    getComponent: () => TokenDetails,
    initialParams: passParams,
    options: { presentation: 'modal' },
  },
});

/**
 * A stack of its own around a single screen, which the table below registers under the outer name
 * AddBookmarkView.
 */
const AddBookmarkView = createStack({ AddBookmark: { getComponent: () => AddBookmark } });

export const BROWSER_SCREENS: ScreenTable = { AddBookmarkView: { getComponent: () => AddBookmarkView } };

export const BROWSER_SHEETS: ScreenTable = {
  [RouteNames.MODAL.MAX_BROWSER_TABS_MODAL]: { getComponent: () => MaxBrowserTabsModal },
};
