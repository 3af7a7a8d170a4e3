import type { PredictMarketRecord } from '../types/market';

/** The price that a coin must reach for "Up", as given by the market. */
export function resolveCryptoTargetPrice({ targetPrice }: PredictMarketRecord): number | null {
  return targetPrice !== undefined && targetPrice > 0 ? targetPrice : null;
}
