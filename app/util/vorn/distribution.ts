import { buildSettings } from '~/platform/build-settings';

/** Used if the build sets no back end. Empty means that the build has no VORN features. */
export const DEFAULT_VORN_API_BASE_URL = '';

/** The time between two reads of the balances, in builds with the VORN back end. */
export const VORN_WALLET_BALANCE_INTERVAL_MS = 30_000;
export const VORN_WALLET_DISCOVERY_INTERVAL_MS = 300_000;
export const VORN_WALLET_DISCOVERY_RETRY_MS = 60_000;

/**
 * The base URL of the VORN back end, without a trailing slash. It is also part of the storage keys for that back end's
 * data.
 */
export function getVornApiBaseUrl(): string {
  return (buildSettings.vornUrl.trim() || DEFAULT_VORN_API_BASE_URL).replace(/\/+$/, '');
}

export function isVornDistribution(): boolean {
  return getVornApiBaseUrl() !== '';
}
