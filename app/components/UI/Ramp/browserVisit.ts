import { type BrowserReturn, phoneBrowser } from '~/platform/phone-browser';

let isWaiting = false;

/** Whether a provider's page is open in the phone's browser, and its opener waits for the way back. */
export const isWaitingForBrowser = (): boolean => isWaiting;

export async function visitInBrowser(url: string, returnUrl: string): Promise<BrowserReturn> {
  isWaiting = true;
  try {
    return await phoneBrowser.openUntilReturn(url, returnUrl);
  } finally {
    // The link that has ended the wait reaches the handler of all links a moment later.
    setTimeout(() => {
      isWaiting = false;
    }, 1000);
  }
}
