import type { PerpsMarketData } from '@nembra/perps-controller';
import { useCallback } from 'react';
import { usePerpsStream } from '../providers/PerpsStreamProvider';
import { useStreamValue } from './useStreamValue';

const NO_MARKETS: readonly PerpsMarketData[] = Object.freeze([]);

/** All markets with what was known of them when the list was read. Live prices come from `usePerpsLivePrices`. */
export function usePerpsMarkets({ isEnabled = true }: { isEnabled?: boolean } = {}): {
  markets: readonly PerpsMarketData[];
  isLoading: boolean;
  /** Reads the list anew, and fails if that does. */
  refresh(): Promise<void>;
} {
  const stream = usePerpsStream();
  const markets = useStreamValue<PerpsMarketData[]>(
    'market',
    isEnabled ? 'markets' : undefined,
    ({ marketData }, callback) => marketData.subscribe({ callback }),
  );
  const refresh = useCallback(() => stream.marketData.refresh(), [stream]);
  return { markets: markets ?? NO_MARKETS, isLoading: !markets?.length, refresh };
}
