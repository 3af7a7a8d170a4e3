import { getChainIdOfAsset, isCaipAssetType } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import {
  assertOkResponse,
  fetchSupportedChains,
  PRICE_ALERTS_SUPPORTED_CHAINS_QUERY_KEY,
  readSupportedChains,
} from '~/core/PriceAlerts';

const DAY_MS = 86_400_000;
const RETRY_DELAYS_MS = [5_000, 30_000, 60_000];

/** Whether price alerts support the asset. False until the back end has answered. */
export function useIsPriceAlertsChainSupported(assetId: string | undefined): boolean {
  const { data } = useQuery({
    queryKey: PRICE_ALERTS_SUPPORTED_CHAINS_QUERY_KEY,
    async queryFn() {
      const response = await fetchSupportedChains();
      assertOkResponse(response);
      return readSupportedChains(await response.json());
    },
    staleTime: DAY_MS,
    gcTime: DAY_MS,
    retry: RETRY_DELAYS_MS.length,
    retryDelay: (failures) => RETRY_DELAYS_MS[failures] ?? 0,
  });
  return Boolean(assetId && data && isCaipAssetType(assetId) && data.includes(getChainIdOfAsset(assetId)));
}
