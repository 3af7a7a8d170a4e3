export type BrowserTabRecord = {
  id: number;
  /** The URL of the last page; absent in a new tab. */
  url?: string;
  title?: string;
  linkType?: string;
  /** Milliseconds. */
  lastActiveAt?: number;
};

export type VisitedPage = { url: string; name: string };

export type BrowserState = {
  /** In the order in which they were opened. */
  tabs: BrowserTabRecord[];
  activeTab: number | null;
  /** Ids are never reused, so that late updates for a closed tab cannot reach another one. */
  nextTabId: number;
  /** Oldest first. */
  history: VisitedPage[];
  /** Origins that the user has opened despite the phishing warning. */
  whitelist: string[];
  visitedDappsByHostname: Record<string, true>;
  /** The URL of each site's favicon, by origin. */
  favicons: Record<string, string>;
  isFullscreen: boolean;
};
