import { CardProviderIds } from '@nembra/card-controller';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { getCardSDK } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { dashboardKeys } from '../../queries/cardQueries';
import { listRegions } from '../rules/regions';

const STALE_MS = 10 * 60_000;

export const useRegistrationSettings = () =>
  useQuery({
    queryKey: dashboardKeys.registrationSettings(),
    queryFn: () => getCardSDK().getRegistrationSettings(),
    staleTime: STALE_MS,
  });

/** Where the second issuer serves, with the documents that hold there. */
export const useImmersveSupportedRegions = () =>
  useQuery({
    queryKey: dashboardKeys.immersveSupportedRegions(),
    queryFn: () => EngineHolder.context.CardController.getSupportedRegions(CardProviderIds.Immersve),
    staleTime: STALE_MS,
  });

/** The countries that can be chosen. */
export function useCardRegions() {
  const settings = useRegistrationSettings();
  const served = useImmersveSupportedRegions();
  const regions = useMemo(() => listRegions(settings.data, served.data?.regions), [settings.data, served.data]);
  const retry = () => void Promise.all([settings.refetch(), served.refetch()]);
  return { regions, isLoading: settings.isLoading, isError: settings.isError && regions.length === 0, retry };
}
