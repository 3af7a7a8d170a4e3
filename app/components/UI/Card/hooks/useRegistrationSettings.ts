import type { CardRegistrationSettings } from '@nembra/card-controller';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { HOUR } from '~/constants/time';
import { getCardSDK } from '~/core/Card';
import { dashboardKeys } from '../queries/cardQueries';

export const registrationSettingsOptions = () =>
  queryOptions({
    queryKey: dashboardKeys.registrationSettings(),
    queryFn: async () => getCardSDK().getRegistrationSettings(),
    staleTime: HOUR,
  });

/** Returns the countries in which the first issuer accepts applications, with its links and addresses. */
export function useRegistrationSettings({ isWanted = true } = {}): CardRegistrationSettings | undefined {
  return useQuery({ ...registrationSettingsOptions(), enabled: isWanted }).data;
}
