/*
 * Builds an event from its definition and optional properties, and passes it straight to the
 * shared analytics object.
 */
import { AnalyticsEventBuilder } from './AnalyticsEventBuilder';
import { analytics } from './analytics';
import type { AnalyticsEventDefinition, AnalyticsProperties } from './types';

export const eventTracker = {
  track(event: AnalyticsEventDefinition, properties: AnalyticsProperties = {}): void {
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build());
  },
};
