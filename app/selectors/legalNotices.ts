import { appStartedAt, newPrivacyPolicyDate } from '~/reducers/legalNotices';
import type { RootState } from '~/store/types';
import { isVornDistribution } from '~/util/vorn/distribution';
import { selectAnalyticsEnabled } from './analyticsController';
import { selectMarketingConsent } from './attribution';
import { selectCompletedOnboarding } from './onboarding';

const DAY_MS = 86_400_000;

export const selectIsPna25Acknowledged = (state: RootState) => state.legalNotices.isPna25Acknowledged;

/** Whoever shares no usage data has nothing to learn from it. */
export const selectShouldShowPna25Notice = (state: RootState) =>
  selectCompletedOnboarding(state) && !selectIsPna25Acknowledged(state) && selectAnalyticsEnabled(state) !== false;

/** Whether to ask for the second consent: of whoever has given the first, once. */
export const selectIsMarketingConsentDue = (state: RootState) =>
  selectCompletedOnboarding(state) && selectAnalyticsEnabled(state) === true && selectMarketingConsent(state) === null;

/** The toast about the new privacy policy shows for a day. */
export function shouldShowNewPrivacyToastSelector({ legalNotices }: RootState): boolean {
  const { newPrivacyPolicyToastClickedOrClosed, newPrivacyPolicyToastShownDate } = legalNotices;
  if (isVornDistribution() || newPrivacyPolicyToastClickedOrClosed || appStartedAt < newPrivacyPolicyDate.getTime()) {
    return false;
  }
  return newPrivacyPolicyToastShownDate === null || appStartedAt - newPrivacyPolicyToastShownDate < DAY_MS;
}
