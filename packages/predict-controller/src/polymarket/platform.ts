import { createProjectLogger } from '@nembra/controller-host';
import { POLYMARKET_PROVIDER_ID, PREDICT_CONSTANTS } from '../constants';
import { ensureError, isNetworkError } from '../errors';
import type { PolymarketEndpoints, PredictPlatform } from '../types/platform';

export type PolymarketPlatform = Pick<PredictPlatform, 'builderCode' | 'endpoints' | 'isAllowed' | 'reportError'> & {
  /** Asks a node of the chain on which the trading wallets live. */
  askPolygon(method: string, params: unknown[]): Promise<unknown>;
};

export const log = createProjectLogger('predict');

let platform: PolymarketPlatform | undefined;

/** The caches and sockets of the venue are one for the process, and so is what they stand on. */
export function setPolymarketPlatform(newPlatform: PolymarketPlatform): void {
  platform = newPlatform;
}

export function getPolymarketPlatform(): PolymarketPlatform {
  if (!platform) throw new Error('The prediction venue has not been set up');
  return platform;
}

export function getPolymarketEndpoints(): PolymarketEndpoints {
  return getPolymarketPlatform().endpoints;
}

/** Both versions of the order book have one address, unless the caller has another for the second. */
export function getClobEndpoint({
  clobVersion = 'v1',
  clobBaseUrl,
}: {
  clobVersion?: 'v1' | 'v2';
  clobBaseUrl?: string;
} = {}): string {
  const { CLOB_ENDPOINT } = getPolymarketEndpoints();
  return clobVersion === 'v2' ? (clobBaseUrl ?? CLOB_ENDPOINT) : CLOB_ENDPOINT;
}

export const getReportTags = () => ({ feature: PREDICT_CONSTANTS.FEATURE_NAME, provider: POLYMARKET_PROVIDER_ID });

const reported = new WeakSet<object>();

/** Whoever passes a failure on need not report it again. */
export const hasBeenReported = (error: unknown) => typeof error === 'object' && error !== null && reported.has(error);

/** Tells of a failure once. That the phone was offline is no fault of the app's. */
export function reportFailure(operation: string, error: unknown, data: Record<string, unknown> = {}): void {
  if (hasBeenReported(error)) return;
  if (isNetworkError(error)) {
    log(`PolymarketProvider: network error in ${operation}`, error);
    return;
  }
  if (typeof error === 'object' && error !== null) reported.add(error);
  getPolymarketPlatform().reportError(ensureError(error), {
    tags: getReportTags(),
    context: { name: `PolymarketProvider.${operation}`, data },
  });
}
