import { generateDeterministicRandomNumber } from '@nembra/remote-feature-flag-controller';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';
import { whenIdle } from '~/util/whenIdle';
import { EVENT_NAME } from './events';

export const EXPECTED_ERRORS_PORTION_TO_TRACK = 0.01;

/** Tracks an expected error, for one user in a hundred. Never fails. */
export async function trackErrorAsAnalytics(
  type: string,
  errorMessage: string,
  otherInfo?: AnalyticsProperties[string],
): Promise<void> {
  if (!(await shouldTrackExpectedErrors())) return;
  whenIdle(() => {
    const properties = { error: true, type, errorMessage, ...(otherInfo && { otherInfo }) };
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(EVENT_NAME.ERROR).addProperties(properties).build());
  });
}

/** Whether this user is in the sample. One analytics id always gets the same answer. */
export async function shouldTrackExpectedErrors(): Promise<boolean> {
  try {
    const analyticsId = (await analytics.getAnalyticsId()) || '';
    return generateDeterministicRandomNumber(analyticsId) < EXPECTED_ERRORS_PORTION_TO_TRACK;
  } catch {
    return false;
  }
}
