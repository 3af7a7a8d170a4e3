import { type TokenSecurityData, TokenSecurityDataSchema } from '@nembra/api-platform-client';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { safeParse } from 'valibot';
import { HOUR } from '~/constants/time';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { readTokenAsset } from './requestTokenSecurityForAsset';
import { useTokenListSecurityBadgeQuery } from './useTokenListSecurityBadgeQuery';

export type TokenSecurity = {
  securityData: TokenSecurityData | null;
  isLoading: boolean;
  /** The verdict could not be had, which is no clean one. */
  error: Error | null;
};

const OFFLINE = new Error('There is no network to ask for a verdict');

/** The verdict on a token, always that of this very id. */
export function useTokenSecurityData({
  assetId,
  prefetchedData,
}: {
  assetId: string | undefined;
  /** What the list that opened the screen had already. */
  prefetchedData?: unknown;
}): TokenSecurity {
  const prefetched = useMemo(() => readTokenSecurityData(prefetchedData), [prefetchedData]);
  const { data, isLoading, error } = useTokenListSecurityBadgeQuery(prefetched ? undefined : assetId);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  if (prefetched) return { securityData: prefetched, isLoading: false, error: null };
  // Nobody was asked: that is no verdict either.
  const isUnasked = isOffline && mayAsk && assetId !== undefined && data === undefined;
  return { securityData: data ?? null, isLoading, error: error ?? (isUnasked ? OFFLINE : null) };
}

/** Nothing where the value is no verdict. */
export function readTokenSecurityData(value: unknown): TokenSecurityData | undefined {
  const result = safeParse(TokenSecurityDataSchema, value);
  return result.success ? result.output : undefined;
}

/** What the token service says of a token besides its price: the lists that carry it, and what it stands for. */
export const describeTokenAssetQuery = (assetId: string) => ({
  queryKey: ['tokenAsset', assetId.toLowerCase()],
  queryFn: () => readTokenAsset(assetId),
  staleTime: HOUR,
  retry: false,
});

export function useTokenAssetQuery(assetId: string | undefined) {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  return useQuery({
    ...describeTokenAssetQuery(assetId ?? ''),
    enabled: Boolean(assetId) && mayAsk && !isOffline,
  });
}
