/*
 * Drives the in-app browser: its address bar, tabs, and the connection between a site and the
 * wallet's accounts. Browser controls are looked up inside the browser screen, while the
 * permission sheets are looked up on the whole page. Content of the visited site is reached
 * through the site frame locator, which follows the iframe across navigations.
 */
import type { Page } from 'playwright-core';
import {
  AccountOverviewSelectorsIDs,
  BrowserURLBarSelectorsIDs as Bar,
  BrowserViewSelectorsIDs as View,
} from '~/components/UI/Browser/testIds';
import { ConnectedAccountsSelectorsIDs as Permissions } from '~/components/UI/PermissionsSummary/testIds';
import { strings } from '~/locales/i18n';
import { ConnectAccountBottomSheetSelectorsIDs as Connect } from '~/screens/Permissions/testIds';

export function browserScreen(page: Page) {
  const screen = page.getByTestId(View.BROWSER_SCREEN_ID);
  // Takes a raw test id; the returned press takes a key of the view's ids and passes its value on
  // to this one.
  const press = (testId: string) => screen.getByTestId(testId).click();
  return {
    /** The page in the selected tab. */
    site: page.frameLocator(`[data-testid="${View.BROWSER_WEBVIEW_ID}"] iframe`),
    /** The site's name in the address bar. */
    host: screen.getByTestId(Bar.URL_DISPLAY_TEXT),
    // Returns once Enter is pressed and does not wait for the page to load, so wait for something
    // in site or host afterwards.
    async visit(address: string): Promise<void> {
      await screen.getByRole('button', { name: /Search or type/ }).click();
      await screen.getByTestId(Bar.URL_INPUT).fill(address);
      await screen.getByTestId(Bar.URL_INPUT).press('Enter');
    },
    press: (button: 'BACK_BUTTON' | 'RELOAD_BUTTON' | 'NEW_TAB_BUTTON' | 'BOOKMARK_BUTTON') => press(View[button]),
    async chooseTab(name: string): Promise<void> {
      await press(View.TABS_BUTTON);
      // The name may be part of the tab's text, but it has to fit one tab only.
      await screen.getByTestId(View.TABS_ITEM_REGEX).filter({ hasText: name }).click();
    },
    /** Ends at the home. */
    close: () => screen.getByRole('button', { name: strings('controls.close'), exact: true }).click(),
    /** Accepts a page's request to connect, with all accounts. */
    async connectAll(): Promise<void> {
      await page.getByTestId(Permissions.NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON).click();
      await page.getByTestId(Connect.SELECT_ALL_BUTTON).click();
      await page.getByTestId(Connect.SELECT_MULTI_BUTTON).click();
      // The account list must be gone before the connect button is pressed, or the click could
      // meet the sheet that is still closing.
      await page.getByTestId(Permissions.ACCOUNT_LIST_BOTTOM_SHEET).waitFor({ state: 'detached' });
      await page.getByTestId(Connect.CONNECT_BUTTON).click();
    },
    connectSheet: page.getByTestId(Connect.CONTAINER),
    async disconnect(): Promise<void> {
      await press(AccountOverviewSelectorsIDs.ACCOUNT_BUTTON);
      await page.getByTestId(Permissions.DISCONNECT_ALL_BUTTON).click();
      await page.getByTestId(Permissions.DISCONNECT).click();
    },
  };
}
