import { appStartedAt, newPrivacyPolicyDate } from '~/reducers/legalNotices';
import type { RootState } from '~/store/types';
import { isVornDistribution } from '~/util/vorn/distribution';
import { selectAnalyticsEnabled } from './analyticsController';
import { selectMarketingConsent } from './attribution';
import { selectCompletedOnboarding } from './onboarding';

const DAY_MS = 86_400_000;

export const selectIsPna25Acknowledged = (state: RootState) => state.legalNotices.isPna25Acknowledged;

/** Whether to show the notice about usage data. It does not concern users who share none. */
export const selectShouldShowPna25Notice = (state: RootState) =>
  selectCompletedOnboarding(state) && !selectIsPna25Acknowledged(state) && selectAnalyticsEnabled(state) !== false;

/** Whether to ask for the marketing consent. Only users who have agreed to analytics are asked, and only once. */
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
