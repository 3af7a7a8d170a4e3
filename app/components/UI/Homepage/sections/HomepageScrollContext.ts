import { createContext, useContext } from 'react';

/** How the user came to the home. */
export const HomepageEntryPoints = {
  APP_OPENED: 'app_opened',
  HOME_TAB: 'home_tab',
  NAVIGATED_BACK: 'navigated_back',
} as const;
export type HomepageEntryPoint = (typeof HomepageEntryPoints)[keyof typeof HomepageEntryPoints];

export type HomepageScroll = {
  /** Calls the listener when the sections may have moved, at most a few times a second. */
  subscribeToScroll(listener: () => void): () => void;
  viewportHeight: number;
  /** Vertical position of the scroll view on the screen. */
  containerScreenY: number;
  entryPoint: HomepageEntryPoint;
  /** Increases each time the home gets focus. */
  visitId: number;
  notifySectionViewed(sectionName: string, sectionIndex: number): void;
  getViewedSectionCount(): number;
  /** Index of the lowest section seen in this visit; -1 when none was. */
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
