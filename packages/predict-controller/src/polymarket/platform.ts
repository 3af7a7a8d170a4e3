import { createProjectLogger } from '@nembra/controller-host';
import { POLYMARKET_PROVIDER_ID, PREDICT_CONSTANTS } from '../constants';
import { ensureError, isNetworkError } from '../errors';
import type { PolymarketEndpoints, PredictPlatform } from '../types/platform';

export type PolymarketPlatform = Pick<PredictPlatform, 'builderCode' | 'endpoints' | 'isAllowed' | 'reportError'> & {
  /** Sends a request to a Polygon node. */
  askPolygon(method: string, params: unknown[]): Promise<unknown>;
};

export const log = createProjectLogger('predict');

let platform: PolymarketPlatform | undefined;

/** Set for the whole process, because the venue's caches and sockets are shared too. */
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

/** Both versions of the order book have the same address, unless the caller gives another for the second. */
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

/** Callers that pass an error on need not report it again. */
export const hasBeenReported = (error: unknown) => typeof error === 'object' && error !== null && reported.has(error);

/** Reports a failure once. Being offline is not reported. */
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
