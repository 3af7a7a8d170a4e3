import type { CardRegistration } from '@nembra/card-controller';
import { reactQueryService } from '~/core/ReactQueryService';
import { dashboardKeys } from '../../queries/cardQueries';

/** What the issuer knows of the applicant by now, for the steps that follow. It lives in memory only. */
export function storeOnboardingUser(onboardingId: string, user: Partial<CardRegistration>): void {
  const key = dashboardKeys.registrationStatus(onboardingId);
  reactQueryService.queryClient.setQueryData(key, (before: CardRegistration | undefined) => ({ ...before, ...user }));
}
