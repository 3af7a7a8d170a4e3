import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { getCardSDK } from '~/core/Card';
import { selectOnboardingId } from '~/selectors/card';
import { dashboardKeys } from '../../queries/cardQueries';

/** The application as its issuer sees it, read again and again where somebody waits for a decision. */
export function useRegistration({ refetchInterval }: { refetchInterval?: number } = {}) {
  const onboardingId = useSelector(selectOnboardingId);
  return useQuery({
    queryKey: dashboardKeys.registrationStatus(onboardingId ?? undefined),
    queryFn: () => getCardSDK().getRegistrationStatus(onboardingId ?? ''),
    enabled: onboardingId !== null,
    refetchInterval,
  });
}
