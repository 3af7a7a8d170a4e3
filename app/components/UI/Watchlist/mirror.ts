import { type ApiResponse, addWatchlistAlerts, assertOkResponse, removeWatchlistAlerts } from '~/core/PriceAlerts';
import { AppLogger } from '~/util/logger';
import { includesAsset } from './operations';

/** Updates the price alerts after a change of the watchlist. Never throws: the list does not depend on them. */
export async function syncPriceAlertsWatchlistMirror(
  previous: readonly string[],
  next: readonly string[],
): Promise<void> {
  await Promise.all([
    softFailBatchMirror(
      'POST',
      next.filter((assetId) => !includesAsset(previous, assetId)),
      addWatchlistAlerts,
    ),
    softFailBatchMirror(
      'DELETE',
      previous.filter((assetId) => !includesAsset(next, assetId)),
      removeWatchlistAlerts,
    ),
  ]);
}

async function softFailBatchMirror(
  action: string,
  assetIds: readonly string[],
  call: (assetIds: readonly string[]) => Promise<ApiResponse>,
): Promise<void> {
  if (assetIds.length === 0) return;
  try {
    const response = await call(assetIds);
    assertOkResponse(response);
    const body = (await response.json()) as { processedAssetIds?: string[]; unprocessedAssetIds?: string[] } | null;
    const { processedAssetIds = [], unprocessedAssetIds = [] } = body ?? {};
    if (unprocessedAssetIds.length === 0) return;
    const details = { action, unprocessedAssetIds, processedAssetIds };
    AppLogger.log('Price Alerts watchlist partial processing', details);
  } catch (error) {
    AppLogger.error(error, { message: `Price Alerts watchlist ${action} soft-fail`, extras: { assetIds } });
  }
}
