import { AnalyticsEventBuilder } from './AnalyticsEventBuilder';
import { analytics } from './analytics';
import type { AnalyticsEventDefinition, AnalyticsProperties } from './types';

/** Builds and sends an event in one step. */
export const eventTracker = {
  track(event: AnalyticsEventDefinition, properties: AnalyticsProperties = {}): void {
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build());
  },
};
