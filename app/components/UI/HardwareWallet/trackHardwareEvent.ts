import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

type EventName = Parameters<typeof AnalyticsEventBuilder.createEventBuilder>[0];

/** Sends an analytics event. A failure must not stop the action that it reports. */
export function trackHardwareEvent(
  name: EventName,
  properties: Record<string, string | number | boolean | null> = {},
): void {
  try {
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(name).addProperties(properties).build());
  } catch (error) {
    AppLogger.error(error as Error, 'An event of a hardware wallet could not be reported');
  }
}
