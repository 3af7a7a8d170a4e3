/*
 * Opens web addresses in the phone's browser through expo-web-browser. Both ways of opening check
 * the address before they call the library, and both turn its failure into a LinkError with the
 * code 'failed'.
 */
import { getCustomTabsSupportingBrowsersAsync, openAuthSessionAsync, openBrowserAsync } from 'expo-web-browser';
import { LinkError } from '~/platform/links';
import { checkWebAddress, isReturnTo } from './addresses';
import type { PhoneBrowser } from './types';

export type { BrowserReturn, PhoneBrowser } from './types';

export const phoneBrowser: PhoneBrowser = {
  isAvailable: () =>
    getCustomTabsSupportingBrowsersAsync().then(
      ({ browserPackages }) => browserPackages.length > 0,
      () => false,
    ),

  async open(url) {
    checkWebAddress(url);
    await openBrowserAsync(url).catch(fail);
  },

  async openUntilReturn(url, returnUrl) {
    checkWebAddress(url);
    const result = await openAuthSessionAsync(url, returnUrl).catch(fail);
    const hasReturned = result.type === 'success' && isReturnTo(returnUrl, result.url);
    return hasReturned ? { type: 'returned', url: result.url } : { type: 'closed' };
  },
};

// Do not rethrow the system's error: it quotes the URL, which may contain a secret.
function fail(): never {
  throw new LinkError("The phone's browser could not be opened", 'failed');
}
