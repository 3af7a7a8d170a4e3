import { type AnalyticsEventDefinition, type AnalyticsProperties, eventTracker } from '~/util/analytics';

export function trackMwpEvent(event: AnalyticsEventDefinition, properties: AnalyticsProperties): void {
  try {
    eventTracker.track(event, properties);
  } catch {
    // A failed event must not affect the connection.
  }
}
