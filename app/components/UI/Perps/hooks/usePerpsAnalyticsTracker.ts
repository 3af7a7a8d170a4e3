import type { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';

type PerpsEvent = (typeof KestlyticsEvents)[keyof typeof KestlyticsEvents];

const tracker = {
  track(event: PerpsEvent, properties: AnalyticsProperties = {}): void {
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build());
  },
};

/** Sends the events of the perps screens: always the same record. */
export const usePerpsAnalyticsTracker = () => tracker;
