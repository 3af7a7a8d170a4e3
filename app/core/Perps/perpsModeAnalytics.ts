/*
 * Reads the current perps view mode from the Redux store at call time and merges it into the
 * properties of matching analytics events; other events come back as the same object.
 */
import type { AnalyticsTrackingEvent } from '@nembra/analytics-controller';
import { DEFAULT_PERPS_MODE } from '@nembra/perps-controller';
import { ASSET_VIEWED_PROPERTY } from '~/core/ABTests';
import { EVENT_NAME } from '~/core/Analytics';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectPerpsMode } from '~/selectors/perpsController';
import { DevLogger } from '~/util/logger';

export const PERPS_MODE_ANALYTICS_PROPERTY = 'perps_mode';

export function getPerpsModeAnalyticsProperties(): { [PERPS_MODE_ANALYTICS_PROPERTY]: string } {
  // A failing store read is logged and answered with the default mode, so it cannot cost the
  // caller its event.
  try {
    return { [PERPS_MODE_ANALYTICS_PROPERTY]: selectPerpsMode(ReduxService.store.getState()) };
  } catch (error) {
    DevLogger.log('[perpsModeAnalytics] Perps mode lookup failed; falling back to default mode', error);
    return { [PERPS_MODE_ANALYTICS_PROPERTY]: DEFAULT_PERPS_MODE };
  }
}

/** Adds the view mode to events of the perps screens, unless the event already contains it. */
export function enrichWithPerpsMode<Event extends Pick<AnalyticsTrackingEvent, 'name' | 'properties'>>(
  event: Event,
): Event {
  const { name, properties } = event;
  const isAssetOfPerps = name === EVENT_NAME.ASSET_VIEWED && properties[ASSET_VIEWED_PROPERTY.TRADE_TYPE] === 'Perps';
  // The trailing space counts: "Perp Screen Viewed" matches, "Perps Something" does not.
  if (!name.startsWith('Perp ') && !isAssetOfPerps) return event;
  // Spread last, the event's own properties win over the mode from the store.
  return { ...event, properties: { ...getPerpsModeAnalyticsProperties(), ...properties } };
}
