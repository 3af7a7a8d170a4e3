import { createContext, useContext } from 'react';

/** How a visit of the home began. */
export const HomepageEntryPoints = {
  APP_OPENED: 'app_opened',
  HOME_TAB: 'home_tab',
  NAVIGATED_BACK: 'navigated_back',
} as const;
export type HomepageEntryPoint = (typeof HomepageEntryPoints)[keyof typeof HomepageEntryPoints];

export type HomepageScroll = {
  /** The listener hears that the sections may have moved, a few times a second at most. */
  subscribeToScroll(listener: () => void): () => void;
  viewportHeight: number;
  /** Where the top of the scrolling area lies on the screen. */
  containerScreenY: number;
  entryPoint: HomepageEntryPoint;
  /** Counts the times that the home came to the front. */
  visitId: number;
  notifySectionViewed(sectionName: string, sectionIndex: number): void;
  getViewedSectionCount(): number;
  /** The deepest section that this visit reached; -1 before any. */
  getVisitMaxDepth(): number;
  appSessionId: string;
};

export const HomepageScrollContext = createContext<HomepageScroll>({
  subscribeToScroll: () => () => {},
  viewportHeight: 0,
  containerScreenY: 0,
  entryPoint: HomepageEntryPoints.APP_OPENED,
  visitId: 0,
  notifySectionViewed: () => {},
  getViewedSectionCount: () => 0,
  getVisitMaxDepth: () => -1,
  appSessionId: '',
});

export const useHomepageScrollContext = () => useContext(HomepageScrollContext);
