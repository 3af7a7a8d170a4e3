/** The phone's own browser, laid over the app: it knows its owner's sign-ins, and nothing of the wallet. */
export type PhoneBrowser = {
  isAvailable(): Promise<boolean>;
  /** Resolves once the page is open. Throws a LinkError for what is no web address, and when it cannot be opened. */
  open(url: string): Promise<void>;
  /**
   * Opens a page and waits until it leads to `returnUrl`, or its user closes it. One at a time: a second throws.
   * The address that comes back is a stranger's, since any app can send one, and `links.subscribe` hears it too.
   */
  openUntilReturn(url: string, returnUrl: string): Promise<BrowserReturn>;
};

export type BrowserReturn = { type: 'returned'; url: string } | { type: 'closed' };
