import { type BrowserReturn, phoneBrowser } from '~/platform/phone-browser';

let isWaiting = false;

/**
 * Whether a provider's page is open in the phone's browser, and the screen that opened it is waiting for the return
 * link.
 */
export const isWaitingForBrowser = (): boolean => isWaiting;

export async function visitInBrowser(url: string, returnUrl: string): Promise<BrowserReturn> {
  isWaiting = true;
  try {
    return await phoneBrowser.openUntilReturn(url, returnUrl);
  } finally {
    // The link that ended the wait also reaches the general link handler, a moment later.
    setTimeout(() => {
      isWaiting = false;
    }, 1000);
  }
}
