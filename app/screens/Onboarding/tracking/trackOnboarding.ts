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

/** With analytics off, the client would drop the event, so `saveEvent` gets it instead if given. */
export function trackOnboarding(
  event: AnalyticsTrackingEvent,
  saveEvent?: (event: AnalyticsTrackingEvent) => void,
): void {
  whenIdle(() => (saveEvent && !analytics.isEnabled() ? saveEvent(event) : analytics.trackEvent(event)));
}

/** Tracks a step of onboarding. Until the user has decided about analytics, the event is kept in the store. */
export function trackOnboardingStep(event: AnalyticsEventDefinition, properties: AnalyticsProperties = {}): void {
  trackOnboarding(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build(), (built) => {
    if (!hasSeenMetricsOptIn()) ReduxService.store.dispatch(saveOnboardingEvent(built));
  });
}
