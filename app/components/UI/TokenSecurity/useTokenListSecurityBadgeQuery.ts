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
  // Fail while offline, instead of waiting for the network.
  networkMode: 'always' as const,
});

/** The security rating of one token in a list. Without an id no request is made. */
export function useTokenListSecurityBadgeQuery(assetId: string | undefined) {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  return useQuery({
    ...describeVerdictQuery(assetId ?? ''),
    enabled: Boolean(assetId) && mayAsk && !isOffline,
  });
}
