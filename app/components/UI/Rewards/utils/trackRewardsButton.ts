/*
 * Sends rewards events to analytics, with button presses going through the general function under
 * one event name. Properties passed with a press are spread last, so a `button_type` among them
 * replaces the argument.
 */
import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';

/**
 * Only keys that start with "REWARDS_" are accepted.
 */
type RewardsEventName = Extract<keyof typeof KestlyticsEvents, `REWARDS_${string}`>;

export function trackRewardsEvent(name: RewardsEventName, properties?: AnalyticsProperties): void {
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents[name]);
  analytics.trackEvent((properties ? event.addProperties(properties) : event).build());
}

/** Reports the press of a control on a rewards page. */
export const trackRewardsButton = (buttonType: string, properties?: AnalyticsProperties) =>
  trackRewardsEvent('REWARDS_PAGE_BUTTON_CLICKED', { button_type: buttonType, ...properties });
