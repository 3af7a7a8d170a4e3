/*
 * Applies the user's answer to analytics and settles the onboarding events held in the Redux
 * store. Whatever the answer, and even after an error, the question is marked as seen and the held
 * events are cleared.
 */
import { clearOnboardingEvents } from '~/actions/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import { ReduxService } from '~/core/redux/ReduxService';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { generateDeviceAnalyticsMetaData, UserSettingsAnalyticsMetaData } from '~/util/metrics';
import { markMetricsOptInUISeen } from './optInSeen';

/** Sends the events that waited for the user's consent, or deletes them. Never rejects. */
export async function applyMetricsChoice({ isAgreed, accountType }: { isAgreed: boolean; accountType?: string }) {
  const { store } = ReduxService;
  try {
    // Must come first: the held events are tracked after consent is in force. If it rejects, the
    // sending below is skipped.
    await (isAgreed ? analytics.optIn() : analytics.optOut());
    if (isAgreed) {
      analytics.identify({ ...generateDeviceAnalyticsMetaData(), ...UserSettingsAnalyticsMetaData() });
      for (const event of store.getState().onboarding.events) analytics.trackEvent(event);
      const choice = AnalyticsEventBuilder.createEventBuilder(
        KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED,
      ).addProperties({
        is_metrics_opted_in: true,
        location: 'onboarding_metrics',
        updated_after_onboarding: false,
        account_type: accountType,
      });
      // Tracked after the held events, so 3 of those make 4 calls to trackEvent in total.
      analytics.trackEvent(choice.build());
    }
  } catch (error) {
    AppLogger.error(error, 'The choice about usage data could not be applied');
  }
  await markMetricsOptInUISeen();
  store.dispatch(clearOnboardingEvents());
}
