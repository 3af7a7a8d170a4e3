import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { getCardSDK } from '~/core/Card';
import { selectOnboardingId } from '~/selectors/card';
import { dashboardKeys } from '../../queries/cardQueries';

/** Returns the application's state from its issuer. With `refetchInterval` it is polled while a decision is pending. */
export function useRegistration({ refetchInterval }: { refetchInterval?: number } = {}) {
  const onboardingId = useSelector(selectOnboardingId);
  return useQuery({
    queryKey: dashboardKeys.registrationStatus(onboardingId ?? undefined),
    queryFn: () => getCardSDK().getRegistrationStatus(onboardingId ?? ''),
    enabled: onboardingId !== null,
    refetchInterval,
  });
}
