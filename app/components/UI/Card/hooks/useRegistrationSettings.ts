import type { CardRegistrationSettings } from '@nembra/card-controller';
import { useQuery } from '@tanstack/react-query';
import { HOUR } from '~/constants/time';
import { getCardSDK } from '~/core/Card';
import { dashboardKeys } from '../queries/cardQueries';

/** Where people can apply for a card of the first issuer, with its links and addresses. */
export function useRegistrationSettings({ isWanted = true } = {}): CardRegistrationSettings | undefined {
  return useQuery({
    queryKey: dashboardKeys.registrationSettings(),
    queryFn: async () => getCardSDK().getRegistrationSettings(),
    staleTime: HOUR,
    enabled: isWanted,
  }).data;
}
