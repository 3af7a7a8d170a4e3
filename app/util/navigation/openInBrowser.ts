import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { openInMain } from './openInMain';

type BrowserParams = NonNullable<RouteParams[typeof RouteNames.BROWSER.VIEW]>;

/**
 * Opens a web page in a new tab of the wallet's browser, from any screen, sheet or service:
 *
 *     openInBrowser('https://example.com/help');
 *     openInBrowser(url, { fromTrending: true }); // replaces the active tab if no more tabs can be opened
 *
 * Screens above the tabs are closed. Without a URL the browser shows its last tab. For a page that must not access
 * the wallet, use `createWebviewNavDetails` instead.
 */
export function openInBrowser(url?: string, params?: Omit<BrowserParams, 'newTabUrl' | 'timestamp'>): void {
  const { navigation } = NavigationHolder;
  if (navigation) {
    const tab = { screen: RouteNames.BROWSER.VIEW, params: { ...params, newTabUrl: url, timestamp: Date.now() } };
    openInMain(navigation, {
      screen: RouteNames.HOME_TABS,
      pop: true,
      params: { screen: RouteNames.BROWSER.HOME, params: tab },
    });
  }
}
