import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { openInMain } from './openInMain';

type BrowserParams = NonNullable<RouteParams[typeof RouteNames.BROWSER.VIEW]>;

/**
 * Opens a web page in a new tab of the wallet's browser, from any screen, sheet or service:
 *
 *     openInBrowser('https://example.com/help');
 *     openInBrowser(url, { fromTrending: true }); // takes the place of the tab in front when there is no room for another
 *
 * What lies over the tabs closes. Without an address the browser opens as it was left. A page that is only to be read,
 * and shall never see the wallet, is for `createWebviewNavDetails` instead.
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
