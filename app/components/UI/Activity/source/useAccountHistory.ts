import { type AccountHistory, withNewestPage, withOlderPage } from '@nembra/activity-formatting';
import { useIsFocused } from '@react-navigation/native';
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { ActivitySource } from '../tables';
import { fetchAccountHistory } from './fetchAccountHistory';

const POLL_MS = 15 * SECOND;

/** An account's history from the accounts service, refreshed while the screen is in front. */
export function useAccountHistory(address: string | undefined): ActivitySource {
  const client = useQueryClient();
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const chainIds = Object.keys(useSelector(selectEvmNetworkConfigurationsByChainId));
  const queryKey = ['activity', address, chainIds];
  const getKnown = () => client.getQueryData<AccountHistory>(queryKey);
  const isEnabled = isAllowed && address !== undefined;

  const newest = useQuery({
    queryKey,
    queryFn: async () => {
      const page = await fetchAccountHistory({ address, chainIds });
      return withNewestPage(getKnown(), page);
    },
    enabled: useIsFocused() && isEnabled,
    staleTime: 0,
    refetchInterval: POLL_MS,
    retry: 1,
    // 'always' makes a request fail when offline, so that the failure can be shown, instead of waiting.
    networkMode: 'always',
    structuralSharing: false,
  });

  const older = useMutation({
    mutationFn: async () => {
      const cursor = getKnown()?.cursor;
      if (!cursor) return;
      const page = await fetchAccountHistory({ address, chainIds, cursor });
      const known = getKnown();
      // A refresh may have restarted the history meanwhile.
      if (known?.cursor === cursor) client.setQueryData(queryKey, withOlderPage(known, page));
    },
    networkMode: 'always',
    retry: false,
  });

  // Without data, each new request begins as if none had failed before.
  const isUnreachable = isEnabled && (newest.isError || (newest.isPending && newest.errorUpdateCount > 0));
  const hasOlder = isAllowed && newest.data?.cursor !== undefined;
  return {
    records: { api: newest.data?.transactions },
    isLoading: isEnabled && newest.isPending && !isUnreachable,
    gap: isAllowed ? (isUnreachable ? 'unreachable' : undefined) : 'switched_off',
    older: hasOlder ? { isLoading: older.isPending, hasFailed: older.isError, load: older.mutate } : undefined,
    refresh: async () => {
      older.reset();
      if (isEnabled) await newest.refetch();
    },
  };
}
