import type { CardRegistration } from '@nembra/card-controller';
import { reactQueryService } from '~/core/ReactQueryService';
import { dashboardKeys } from '../../queries/cardQueries';

/** Stores what the issuer knows about the applicant so far, for the next steps. In memory only. */
export function storeOnboardingUser(onboardingId: string, user: Partial<CardRegistration>): void {
  const key = dashboardKeys.registrationStatus(onboardingId);
  reactQueryService.queryClient.setQueryData(key, (before: CardRegistration | undefined) => ({ ...before, ...user }));
}
