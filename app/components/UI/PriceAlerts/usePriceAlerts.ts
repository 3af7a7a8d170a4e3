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

/** The user's alerts for an asset. */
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

/** Applies a change to the list as it is now: another may have gone through since this one began. */
export function changeCachedAlerts(assetId: string, change: (alerts: PriceAlert[]) => PriceAlert[]): PriceAlert[] {
  const next = change(getCachedAlerts(assetId));
  // An answer that is on its way tells of the list before the change.
  void reactQueryService.queryClient.cancelQueries({ queryKey: priceAlertsQueryKey(assetId) });
  reactQueryService.queryClient.setQueryData<PriceAlert[]>(priceAlertsQueryKey(assetId), next);
  return next;
}

/** Shows what the back end has now, as after an answer that was lost. Where it does not answer, the list stays as it is. */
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
