import type { PerpsMarketData } from '@nembra/perps-controller';
import { useCallback } from 'react';
import { usePerpsStream } from '../providers/PerpsStreamProvider';
import { useStreamValue } from './useStreamValue';

const NO_MARKETS: readonly PerpsMarketData[] = Object.freeze([]);

/** All markets with their data from the last load of the list. `usePerpsLivePrices` provides live prices. */
export function usePerpsMarkets({ isEnabled = true }: { isEnabled?: boolean } = {}): {
  markets: readonly PerpsMarketData[];
  isLoading: boolean;
  /** Reloads the list, and rejects if that fails. */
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
