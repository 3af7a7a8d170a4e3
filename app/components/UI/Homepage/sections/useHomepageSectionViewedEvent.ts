import { type RefObject, useCallback, useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { useHomepageScrollContext } from './HomepageScrollContext';

/** The visible fraction of the section that counts as seen, or of the screen when the section is taller. */
const VIEWED_SHARE = 0.3;

export type ViewedSection = {
  /** Null for a section that is never reported. */
  sectionRef: RefObject<View | null> | null;
  isLoading: boolean;
  sectionName: string;
  sectionIndex: number;
  totalSectionsLoaded: number;
  isEmpty: boolean;
  itemCount: number;
};

/** Reports a section once a visit, when it has loaded and enough of it is visible. */
export function useHomepageSectionViewedEvent({
  sectionRef,
  isLoading,
  sectionName,
  sectionIndex,
  totalSectionsLoaded,
  isEmpty,
  itemCount,
}: ViewedSection): { onLayout: () => void } {
  const home = useHomepageScrollContext();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const reportedVisit = useRef(0);

  const check = useCallback(() => {
    const { visitId, viewportHeight, containerScreenY } = home;
    if (isLoading || reportedVisit.current >= visitId) return;
    sectionRef?.current?.measureInWindow((_x, top, _width, height) => {
      const seen = Math.min(top + height, containerScreenY + viewportHeight) - Math.max(top, containerScreenY);
      // Measuring is asynchronous, and another check may have reported the section meanwhile.
      if (seen <= Math.min(height, viewportHeight) * VIEWED_SHARE || reportedVisit.current >= visitId) return;
      reportedVisit.current = visitId;
      home.notifySectionViewed(sectionName, sectionIndex);
      const properties = {
        interaction_type: 'section_viewed',
        location: 'home',
        section_name: sectionName,
        section_index: sectionIndex,
        total_sections_loaded: totalSectionsLoaded,
        is_empty: isEmpty,
        item_count: itemCount,
        entry_point: home.entryPoint,
        app_session_id: home.appSessionId,
        visit_number: visitId,
      };
      trackEvent(createEventBuilder(KestlyticsEvents.HOME_VIEWED).addProperties(properties).build());
    });
  }, [
    home,
    sectionRef,
    isLoading,
    sectionName,
    sectionIndex,
    totalSectionsLoaded,
    isEmpty,
    itemCount,
    trackEvent,
    createEventBuilder,
  ]);

  useEffect(() => {
    check();
    return home.subscribeToScroll(check);
  }, [home, check]);

  return { onLayout: check };
}
