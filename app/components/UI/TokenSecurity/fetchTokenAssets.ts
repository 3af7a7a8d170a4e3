import type { TokenAsset } from '@nembra/api-platform-client';
import { apiClient } from '~/core/apiClient';
import { reactQueryService } from '~/core/ReactQueryService';

/** Fetches the token service's records of these tokens. Unknown tokens have no record. */
export function fetchTokenAssets(
  assetIds: readonly string[],
  include: { includeTokenSecurityData?: boolean } = {},
): Promise<TokenAsset[]> {
  const query = apiClient.token.getV3AssetsQueryOptions(assetIds, { staleTime: 0, gcTime: 0 }, include);
  return reactQueryService.queryClient.fetchQuery({ ...query, retry: 1 });
}
