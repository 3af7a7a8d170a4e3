import type { Hex } from '@nembra/primitives';
import { VornApiError, type VornPublicConfig, type VornWalletSession } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { vornConfigQuery } from '~/hooks/useVornConfig';
import { withRestoredVornSession, withVornReadTimeout } from '~/util/vorn';
import { getVornPrivatePointsAccount } from '~/util/vorn/earning';

export type VornQuerySubject = { config: VornPublicConfig; wallet: Hex; isConnected: boolean };

const FRESH_MS = 15_000;

/** Query key of a wallet, chain and accounting period, so that data of another one is never shown. */
export const getVornQueryScope = ({ config, wallet }: VornQuerySubject) => [
  wallet,
  config.chainId,
  config.accountingMode ?? '',
  config.businessEpoch ?? config.pointsEpoch ?? '',
];

/** Reads data of the wallet from the programme. When a later read fails, the last known data stays. */
export function useVornQuery<Data>(
  subject: VornQuerySubject,
  name: string,
  read: (config: VornPublicConfig, session: VornWalletSession) => Promise<Data>,
  { enabled = true }: { enabled?: boolean } = {},
) {
  const { config, wallet, isConnected } = subject;
  const result = useQuery({
    queryKey: ['vorn', name, ...getVornQueryScope(subject)],
    queryFn: () =>
      withVornReadTimeout(() => withRestoredVornSession(wallet, config.chainId, (session) => read(config, session))),
    staleTime: FRESH_MS,
    enabled: isConnected && enabled,
    // Tabs stay mounted, so subscribe only while focused: returning to the tab then refreshes the data.
    subscribed: useIsFocused(),
  });
  const isOutdated = useVornScopeChange(result.error);
  return { ...result, data: isOutdated ? undefined : result.data };
}

/** Whether a new accounting period has begun. The configuration is then read again, and the old data is hidden. */
export function useVornScopeChange(error: Error | null): boolean {
  const queryClient = useQueryClient();
  const isChanged = error instanceof VornApiError && error.errorCode === 'BUSINESS_SCOPE_CHANGED';
  useEffect(() => {
    if (isChanged) queryClient.invalidateQueries({ queryKey: vornConfigQuery().queryKey });
  }, [isChanged, queryClient]);
  return isChanged;
}

/** The points account, in programmes that manage the points themselves. */
export const useVornPrivatePoints = (subject: VornQuerySubject) =>
  useVornQuery(subject, 'private-points', getVornPrivatePointsAccount, {
    enabled: subject.config.accountingMode === 'PRIVATE_POINTS',
  });
