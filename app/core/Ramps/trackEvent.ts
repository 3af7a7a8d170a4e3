import { withoutRequestDetails } from '@nembra/redaction';
import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';

export type RampEventName = keyof typeof KestlyticsEvents;

/** Tracks an event by its name in the table of all events. */
export function trackEvent(eventName: RampEventName, params: AnalyticsProperties): void {
  const { error_message: failure } = params;
  // The text of a failed request can contain wallets, keys and the user's form data.
  const properties =
    typeof failure === 'string' ? { ...params, error_message: withoutRequestDetails(failure) } : params;
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents[eventName]).addProperties(properties).build();
  analytics.trackEvent(event);
}
