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
    ORIGIN_SPAM_MODAL: 'ModalOriginSpamModal',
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

/** The site whose permissions a sheet shows. Without an origin the sheet closes. */
type HostInfo = { hostInfo: { metadata: { origin?: string } } };

type Params = {
  /** `id` is the id of the pending permissions request. */
  [names.SHEET.ACCOUNT_CONNECT]: { hostInfo: { metadata: { id: string; origin: string } } };
  [names.SHEET.ACCOUNT_PERMISSIONS]: HostInfo;
  [names.SHEET.REVOKE_ALL_ACCOUNT_PERMISSIONS]: HostInfo;
  /** The time at which the sheet was opened. */
  [names.SHEET.CONNECTION_DETAILS]: HostInfo & { connectionDateTime: number };
  [names.MODAL.ORIGIN_SPAM_MODAL]: { origin: string };
  [names.BROWSER.VIEW]:
    | {
        newTabUrl?: string;
        existingTabId?: number;
        showTabsView?: boolean;
        timestamp?: number;
        linkType?: string;
        fromTrending?: boolean;
        fromBenefit?: boolean;
        fromMoney?: boolean;
      }
    | undefined;
  [names.BROWSER.ASSET_LOADER]: { assetId: string };
  AddBookmark: { title: string; url: string; onAddBookmark: (bookmark: { name: string; url: string }) => void };
};

export const browserRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
