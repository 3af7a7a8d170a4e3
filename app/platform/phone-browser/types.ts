/** The phone's own browser, shown above the app. It has the user's logins, but no access to the wallet. */
export type PhoneBrowser = {
  isAvailable(): Promise<boolean>;
  /** Resolves when the page is open. Throws a LinkError if the URL is not a web address or cannot be opened. */
  open(url: string): Promise<void>;
  /**
   * Opens a page and waits until it redirects to `returnUrl`, or the user closes it. A second call in the meantime
   * throws. Do not trust the returned URL, since any app can send one. `links.subscribe` also receives it.
   */
  openUntilReturn(url: string, returnUrl: string): Promise<BrowserReturn>;
};

export type BrowserReturn = { type: 'returned'; url: string } | { type: 'closed' };
