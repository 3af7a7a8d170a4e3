import type { AnalyticsControllerActions, AnalyticsTrackingEvent } from '@nembra/analytics-controller';
import { AnalyticsEventBuilder, type AnalyticsEventDefinition, type AnalyticsProperties } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

/** A messenger that may call "AnalyticsController:trackEvent". */
export type TrackingMessenger = {
  call(
    action: 'AnalyticsController:trackEvent',
    ...args: Parameters<Extract<AnalyticsControllerActions, { type: 'AnalyticsController:trackEvent' }>['handler']>
  ): void;
};

/** Tracks an event for a client of the Engine. Never throws. */
export function trackEvent(messenger: TrackingMessenger, event: AnalyticsTrackingEvent): void {
  try {
    messenger.call('AnalyticsController:trackEvent', event);
  } catch (error) {
    AppLogger.log('Error tracking analytics event', error);
  }
}

/** Builds an event and tracks it for a client of the Engine. Never throws. */
export function buildAndTrackEvent(
  messenger: TrackingMessenger,
  event: AnalyticsEventDefinition | string,
  properties: AnalyticsProperties,
): void {
  try {
    trackEvent(messenger, AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build());
  } catch (error) {
    AppLogger.log('Error building or tracking analytics event', error);
  }
}
