import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import {
  requestTokenSecurityForAsset,
  TOKEN_VERDICT_LIFE_MS,
  tokenListSecurityBadgeKeys,
} from './requestTokenSecurityForAsset';

export const describeVerdictQuery = (assetId: string) => ({
  queryKey: tokenListSecurityBadgeKeys.byAsset(assetId),
  queryFn: () => requestTokenSecurityForAsset(assetId),
  staleTime: TOKEN_VERDICT_LIFE_MS,
  gcTime: TOKEN_VERDICT_LIFE_MS,
  retry: false,
  // Offline is a failure to be told, not a wait without end.
  networkMode: 'always' as const,
});

/** The verdict on one token of a list. Without an id nobody is asked. */
export function useTokenListSecurityBadgeQuery(assetId: string | undefined) {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  return useQuery({
    ...describeVerdictQuery(assetId ?? ''),
    enabled: Boolean(assetId) && mayAsk && !isOffline,
  });
}
