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
  /** The rating could not be read, so the token does not count as safe. */
  error: Error | null;
};

const OFFLINE = new Error('There is no network to ask for a verdict');

/** The security rating of a token, never that of a token shown before. */
export function useTokenSecurityData({
  assetId,
  prefetchedData,
}: {
  assetId: string | undefined;
  /** The rating that the list which opened the screen has already loaded. */
  prefetchedData?: unknown;
}): TokenSecurity {
  const prefetched = useMemo(() => readTokenSecurityData(prefetchedData), [prefetchedData]);
  const { data, isLoading, error } = useTokenListSecurityBadgeQuery(prefetched ? undefined : assetId);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  if (prefetched) return { securityData: prefetched, isLoading: false, error: null };
  // While offline no request was made, which must not look like a safe rating.
  const isUnasked = isOffline && mayAsk && assetId !== undefined && data === undefined;
  return { securityData: data ?? null, isLoading, error: error ?? (isUnasked ? OFFLINE : null) };
}

/** Undefined when the value is not a valid rating. */
function readTokenSecurityData(value: unknown): TokenSecurityData | undefined {
  const result = safeParse(TokenSecurityDataSchema, value);
  return result.success ? result.output : undefined;
}

/** The token service's record of a token, with the lists that contain it and the asset that it represents. */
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
