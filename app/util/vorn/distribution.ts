import { buildSettings } from '~/platform/build-settings';

/** Used where the build names no back end. Empty: such a build has no VORN features. */
export const DEFAULT_VORN_API_BASE_URL = '';

export const VORN_WALLET_BALANCE_INTERVAL_MS = 30_000;
export const VORN_WALLET_DISCOVERY_INTERVAL_MS = 300_000;
export const VORN_WALLET_DISCOVERY_RETRY_MS = 60_000;

/** The address of the VORN back end, without a slash at its end. It also keys what is stored for that back end. */
export function getVornApiBaseUrl(): string {
  return (buildSettings.vornUrl.trim() || DEFAULT_VORN_API_BASE_URL).replace(/\/+$/, '');
}

/** Whether this build has the VORN features. */
export function isVornDistribution(): boolean {
  return getVornApiBaseUrl() !== '';
}
