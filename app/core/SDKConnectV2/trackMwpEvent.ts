import {
  AnalyticsEventBuilder,
  type AnalyticsEventDefinition,
  type AnalyticsProperties,
  analytics,
} from '~/util/analytics';

export function trackMwpEvent(event: AnalyticsEventDefinition, properties: AnalyticsProperties): void {
  try {
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build());
  } catch {
    // A connection does not depend on it.
  }
}
