export type BrowserTabRecord = {
  id: number;
  /** The address of the last page; absent in a new tab. */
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
  /** Never given twice: what still belongs to a closed tab must not find another in its place. */
  nextTabId: number;
  /** Oldest first. */
  history: VisitedPage[];
  /** Origins that the user has opened in spite of the warning. */
  whitelist: string[];
  visitedDappsByHostname: Record<string, true>;
  /** The address of a site's picture, by its origin. */
  favicons: Record<string, string>;
  isFullscreen: boolean;
};
