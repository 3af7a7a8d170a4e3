import type { Hex } from '@nembra/primitives';
import { VornApiError, type VornPublicConfig, type VornWalletSession } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { withRestoredVornSession, withVornReadTimeout } from '~/util/vorn';
import { getVornPrivatePointsAccount } from '~/util/vorn/earning';
import { vornConfigQuery } from './useVornConfig';

export type VornQuerySubject = { config: VornPublicConfig; wallet: Hex; isConnected: boolean };

const FRESH_MS = 15_000;

/** Whose books, and of which period: no answer about another is ever shown. */
export const getVornQueryScope = ({ config, wallet }: VornQuerySubject) => [
  wallet,
  config.chainId,
  config.accountingMode ?? '',
  config.businessEpoch ?? config.pointsEpoch ?? '',
];

/** Reads something of the wallet from the programme. What was read once stays when a later read fails. */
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
    // A tab stays where it is: coming back to it is what a visit is elsewhere.
    subscribed: useIsFocused(),
  });
  const isOutdated = useVornScopeChange(result.error);
  return { ...result, data: isOutdated ? undefined : result.data };
}

/** A new period of the programme's books has begun: its terms are read anew, and what was shown is dropped. */
export function useVornScopeChange(error: Error | null): boolean {
  const queryClient = useQueryClient();
  const isChanged = error instanceof VornApiError && error.errorCode === 'BUSINESS_SCOPE_CHANGED';
  useEffect(() => {
    if (isChanged) queryClient.invalidateQueries({ queryKey: vornConfigQuery().queryKey });
  }, [isChanged, queryClient]);
  return isChanged;
}

/** The account of points, where the programme keeps them. */
export const useVornPrivatePoints = (subject: VornQuerySubject) =>
  useVornQuery(subject, 'private-points', getVornPrivatePointsAccount, {
    enabled: subject.config.accountingMode === 'PRIVATE_POINTS',
  });
