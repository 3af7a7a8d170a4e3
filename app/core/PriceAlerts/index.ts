export {
  type ApiResponse,
  addWatchlistAlerts,
  assertOkResponse,
  createPercentAlert,
  createTargetAlert,
  deleteAlertByType,
  fetchAlerts,
  fetchSupportedChains,
  PRICE_ALERTS_SUPPORTED_CHAINS_QUERY_KEY,
  priceAlertsQueryKey,
  removeWatchlistAlerts,
  updateAlertByType,
} from './client';
export { readPriceAlert, readPriceAlerts, readSupportedChains } from './readPriceAlerts';
export type * from './types';
export { PRICE_ALERT_PERIODS } from './types';
