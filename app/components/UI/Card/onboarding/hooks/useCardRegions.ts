import { CardProviderIds } from '@nembra/card-controller';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { HOUR } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { registrationSettingsOptions } from '../../hooks/useRegistrationSettings';
import { dashboardKeys } from '../../queries/cardQueries';
import { listRegions } from '../rules/regions';

/** Where the second issuer serves, with the documents that hold there. */
export const useImmersveSupportedRegions = () =>
  useQuery({
    queryKey: dashboardKeys.immersveSupportedRegions(),
    queryFn: () => EngineHolder.context.CardController.getSupportedRegions(CardProviderIds.Immersve),
    staleTime: HOUR,
  });

/** The countries that can be chosen. A part of them would tell all others that nobody serves them. */
export function useCardRegions() {
  const settings = useQuery(registrationSettingsOptions());
  const served = useImmersveSupportedRegions();
  const regions = useMemo(() => listRegions(settings.data, served.data?.regions), [settings.data, served.data]);
  const retry = () => void Promise.all([settings.refetch(), served.refetch()]);
  return {
    regions,
    isLoading: settings.isLoading || served.isLoading,
    isError: settings.isError || served.isError,
    retry,
  };
}
