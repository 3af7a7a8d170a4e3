import { saveOnboardingEvent } from '~/actions/onboarding';
import { ReduxService } from '~/core/redux/ReduxService';
import {
  AnalyticsEventBuilder,
  type AnalyticsEventDefinition,
  type AnalyticsProperties,
  type AnalyticsTrackingEvent,
  analytics,
} from '~/util/analytics';
import { whenIdle } from '~/util/whenIdle';
import { hasSeenMetricsOptIn } from '../metrics/optInSeen';

/** While analytics is off the client would drop the event, so it goes to `saveEvent` where there is one. */
export function trackOnboarding(
  event: AnalyticsTrackingEvent,
  saveEvent?: (event: AnalyticsTrackingEvent) => void,
): void {
  whenIdle(() => (saveEvent && !analytics.isEnabled() ? saveEvent(event) : analytics.trackEvent(event)));
}

/** Tracks a step of onboarding. Until the user has chosen about analytics, it waits in the store. */
export function trackOnboardingStep(event: AnalyticsEventDefinition, properties: AnalyticsProperties = {}): void {
  trackOnboarding(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build(), (built) => {
    if (!hasSeenMetricsOptIn()) ReduxService.store.dispatch(saveOnboardingEvent(built));
  });
}
