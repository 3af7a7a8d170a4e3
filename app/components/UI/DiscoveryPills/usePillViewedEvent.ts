/*
 * Sends the analytics event for a tap, joining the pill's section name and position with the visit
 * data of the home's scroll context.
 */
import { useCallback, useRef } from 'react';
import { useHomepageScrollContext } from '~/components/UI/Homepage';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { type DiscoveryPillId, HOMEPAGE_DISCOVERY_PILL_SECTION_NAMES } from './pills';

/** Reports a press on a pill, with the current visit's data. */
export function usePillViewedEvent(): { trackPillTapped: (pillId: DiscoveryPillId, position: number) => void } {
  const home = useHomepageScrollContext();
  const current = useRef(home);
  // Refreshed on each render, so the callback reads the latest visit without depending on it. With
  // the context as a dependency, trackPillTapped would change whenever the context does.
  current.current = home;
  const { trackEvent, createEventBuilder } = useAnalytics();
  const trackPillTapped = useCallback(
    (pillId: DiscoveryPillId, position: number) => {
      const { entryPoint, appSessionId, visitId } = current.current;
      const properties = {
        interaction_type: 'pill_tapped',
        location: 'home',
        section_name: HOMEPAGE_DISCOVERY_PILL_SECTION_NAMES[pillId],
        position,
        entry_point: entryPoint,
        app_session_id: appSessionId,
        visit_number: visitId,
      };
      // A tap goes out as a HOME_VIEWED event and is told apart by its interaction_type.
      trackEvent(createEventBuilder(KestlyticsEvents.HOME_VIEWED).addProperties(properties).build());
    },
    [trackEvent, createEventBuilder],
  );
  return { trackPillTapped };
}
