import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';

export type RampEventName = keyof typeof KestlyticsEvents;

/** Tracks an event by its name in the table of all events. */
export function trackEvent(eventName: RampEventName, params: AnalyticsProperties): void {
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents[eventName]).addProperties(params).build();
  analytics.trackEvent(event);
}
