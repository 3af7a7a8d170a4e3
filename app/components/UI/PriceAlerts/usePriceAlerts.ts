import { useQuery } from '@tanstack/react-query';
import {
  assertOkResponse,
  fetchAlerts,
  type PriceAlert,
  priceAlertsQueryKey,
  readPriceAlerts,
} from '~/core/PriceAlerts';
import { reactQueryService } from '~/core/ReactQueryService';
import { AppLogger } from '~/util/logger';

/** The user's price alerts for an asset. */
export function usePriceAlerts(assetId: string) {
  return useQuery<PriceAlert[]>({
    queryKey: priceAlertsQueryKey(assetId),
    async queryFn() {
      const response = await fetchAlerts(assetId);
      assertOkResponse(response);
      return readPriceAlerts(await response.json());
    },
  });
}

export const getCachedAlerts = (assetId: string): PriceAlert[] =>
  reactQueryService.queryClient.getQueryData<PriceAlert[]>(priceAlertsQueryKey(assetId)) ?? [];

/** Applies a change to the current cached list, which another request may have changed since this one began. */
export function changeCachedAlerts(assetId: string, change: (alerts: PriceAlert[]) => PriceAlert[]): PriceAlert[] {
  const next = change(getCachedAlerts(assetId));
  // A read in progress would restore the list from before the change.
  void reactQueryService.queryClient.cancelQueries({ queryKey: priceAlertsQueryKey(assetId) });
  reactQueryService.queryClient.setQueryData<PriceAlert[]>(priceAlertsQueryKey(assetId), next);
  return next;
}

/** Reads the list from the back end, for example after a lost answer. When this fails, the cached list stays. */
export async function readAlertsAnew(assetId: string): Promise<PriceAlert[] | undefined> {
  try {
    const response = await fetchAlerts(assetId);
    assertOkResponse(response);
    const alerts = readPriceAlerts(await response.json());
    return changeCachedAlerts(assetId, () => alerts);
  } catch (error) {
    AppLogger.log('The price alerts could not be read anew', error);
    return undefined;
  }
}
