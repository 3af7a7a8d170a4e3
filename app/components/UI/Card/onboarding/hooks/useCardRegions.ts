import { CardProviderIds } from '@nembra/card-controller';
import { wait } from '@nembra/controller-host';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { HOUR, SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { registrationSettingsOptions } from '../../hooks/useRegistrationSettings';
import { dashboardKeys } from '../../queries/cardQueries';
import { listRegions } from '../rules/regions';

/** How long a list with the countries of one issuer waits for those of the other. */
const PATIENCE_MS = 2 * SECOND;

/** Returns the countries of the second issuer, with the documents that apply there. */
export const useImmersveSupportedRegions = () =>
  useQuery({
    queryKey: dashboardKeys.immersveSupportedRegions(),
    queryFn: () => EngineHolder.context.CardController.getSupportedRegions(CardProviderIds.Immersve),
    staleTime: HOUR,
  });

/**
 * Returns the countries for the list. If only one issuer has answered, these are its countries, and `load` asks the
 * other one again.
 */
export function useCardRegions() {
  const settings = useQuery(registrationSettingsOptions());
  const served = useImmersveSupportedRegions();
  const regions = useMemo(() => listRegions(settings.data, served.data?.regions), [settings.data, served.data]);
  const load = async () => {
    const latest = Promise.all([
      settings.data ? settings : settings.refetch(),
      served.data ? served : served.refetch(),
    ]).then(([{ data }, other]) => listRegions(data, other.data?.regions));
    return regions.length > 0 ? Promise.race([latest, wait(PATIENCE_MS).then(() => regions)]) : latest;
  };
  const isFetching = settings.isFetching || served.isFetching;
  return {
    regions,
    load,
    isLoading: isFetching && regions.length === 0,
    isIncomplete: !isFetching && (settings.isLoadingError || served.isLoadingError),
  };
}
