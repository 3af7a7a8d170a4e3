import type { CardDelegationSettings } from '@nembra/card-controller';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useRef } from 'react';
import { MINUTE } from '~/constants/time';
import { useCardSDK } from '~/hooks/useCardSDK';
import { dashboardKeys } from '../queries/cardQueries';

/** Returns which tokens the issuer accepts, and the spender for approvals. Loaded on request. */
export function useGetDelegationSettings() {
  const { sdk } = useCardSDK();
  const latest = useRef(sdk);
  latest.current = sdk;
  const queryClient = useQueryClient();
  const queryFn = useCallback(async (): Promise<CardDelegationSettings> => {
    if (!latest.current) throw new Error('SDK not initialized');
    return latest.current.getDelegationSettings();
  }, []);
  const options = { queryKey: dashboardKeys.delegationSettings(), queryFn, staleTime: 10 * MINUTE };
  const { data, isLoading, error } = useQuery({ ...options, enabled: false });
  // biome-ignore lint/correctness/useExhaustiveDependencies: of the options, only the query function could change.
  const fetchData = useCallback(async () => (await queryClient.fetchQuery(options)) ?? null, [queryClient, queryFn]);
  return { data: data ?? null, isLoading, error, fetchData };
}
