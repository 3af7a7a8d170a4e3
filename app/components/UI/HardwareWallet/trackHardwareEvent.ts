import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

type EventName = Parameters<typeof AnalyticsEventBuilder.createEventBuilder>[0];

/** A report that fails never holds up what it is about. */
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
