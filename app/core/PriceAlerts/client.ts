/*
 * Sends the requests for price alerts with the user's bearer token. Each request goes through one
 * function, which checks the basic functionality setting first. The answers come back unread, so
 * the caller checks the status and then parses the body.
 */
import { makeApiCall } from '@nembra/notification-services-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { NewPercentAlert, NewTargetAlert, PriceAlert, PriceAlertPatch } from './types';

export const PRICE_ALERTS_SUPPORTED_CHAINS_QUERY_KEY = ['priceAlerts', 'supportedChains'] as const;
/**
 * The asset id is part of the key, so each asset has its own cache entry.
 */
export const priceAlertsQueryKey = (assetId: string) => ['priceAlerts', 'alerts', assetId] as const;

export type ApiResponse = Awaited<ReturnType<typeof makeApiCall>>;

/** Returns whatever the service answers, also an error status. Throws only if the connection fails. */
async function ask(method: string, path: string, body?: unknown): Promise<ApiResponse> {
  // Checked before the token is fetched, so nothing goes out while the setting is off. The caller
  // gets a rejected promise.
  if (!selectBasicFunctionalityEnabled(ReduxService.store.getState())) throw new Error('Basic functionality is off');
  const token = await EngineHolder.context.AuthenticationController.getBearerToken();
  return makeApiCall(token, `${buildSettings.priceAlertsUrl}/api/v1${path}`, method, body);
}

/**
 * The id is encoded to remain a single path segment: "a/b" becomes "a%2Fb".
 */
const pathOf = ({ type, id }: Pick<PriceAlert, 'type' | 'id'>) => `/alerts/${type}/${encodeURIComponent(id)}`;

export const fetchSupportedChains = () => ask('GET', '/supported-chains');
export const fetchAlerts = (assetId: string) => ask('GET', `/alerts?asset=${encodeURIComponent(assetId)}`);
/** Both functions resolve with the new alert. */
export const createTargetAlert = (alert: NewTargetAlert) => ask('POST', '/alerts/price', alert);
export const createPercentAlert = (alert: NewPercentAlert) => ask('POST', '/alerts/percent', alert);
/**
 * The type in the path comes from the existing alert, and the patch forms only the body.
 */
export const updateAlertByType = (alert: PriceAlert, patch: PriceAlertPatch) => ask('PATCH', pathOf(alert), patch);
export const deleteAlertByType = (alert: PriceAlert) => ask('DELETE', pathOf(alert));
/** The alerts that follow the user's watchlist. */
export const addWatchlistAlerts = (assetIds: readonly string[]) => ask('POST', '/watchlist', { assetIds });
export const removeWatchlistAlerts = (assetIds: readonly string[]) => ask('DELETE', '/watchlist', { assetIds });

/**
 * An error status does not reject by itself, so this has to be called before the body is used.
 */
export function assertOkResponse({ ok, status }: Pick<ApiResponse, 'ok' | 'status'>): void {
  if (!ok) throw new Error(`HTTP ${status}`);
}
