import { createProjectLogger } from '@nembra/controller-host';
import { POLYMARKET_PROVIDER_ID, PREDICT_CONSTANTS } from '../constants';
import { ensureError } from '../errors';
import type { PolymarketEndpoints, PredictPlatform } from '../types/platform';

export type PolymarketPlatform = Pick<PredictPlatform, 'endpoints' | 'isAllowed' | 'reportError'>;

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

export function reportFailure(operation: string, error: unknown, data: Record<string, unknown> = {}): void {
  getPolymarketPlatform().reportError(ensureError(error), {
    tags: { feature: PREDICT_CONSTANTS.FEATURE_NAME, provider: POLYMARKET_PROVIDER_ID },
    context: { name: `PolymarketProvider.${operation}`, data },
  });
}
