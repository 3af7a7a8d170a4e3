import type { AreaRoutes } from './AreaRoutes';

const names = {
  BROWSER: {
    HOME: 'BrowserHome',
    VIEW: 'BrowserView',
    ASSET_LOADER: 'BrowserAssetLoader',
    ASSET_VIEW: 'BrowserAssetView',
  },
  MODAL: {
    MAX_BROWSER_TABS_MODAL: 'ModalMaxBrowserTabsModal',
  },
  SHEET: {
    ACCOUNT_CONNECT: 'SheetAccountConnect',
    ACCOUNT_PERMISSIONS: 'SheetAccountPermissions',
    CONNECTION_DETAILS: 'SheetConnectionDetails',
    REVOKE_ALL_ACCOUNT_PERMISSIONS: 'SheetRevokeAllAccountPermissions',
    SHOW_IPFS: 'SheetShowIpfs',
  },
} as const;

const literals = ['AddBookmark', 'AddBookmarkView'] as const;

type Params = {
  [names.BROWSER.VIEW]:
    | {
        newTabUrl?: string;
        showTabsView?: boolean;
        timestamp?: number;
        linkType?: string;
        fromTrending?: boolean;
        fromBenefit?: boolean;
        fromMoney?: boolean;
      }
    | undefined;
  AddBookmark: { title: string; url: string; onAddBookmark: (bookmark: { name: string; url: string }) => void };
};

export const browserRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
