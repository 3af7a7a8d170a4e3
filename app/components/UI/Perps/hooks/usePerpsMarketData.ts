import type { PerpsMarketInfo } from '@nembra/perps-controller';
import { getPerpsController } from '~/core/Perps';
import { usePerpsConnectionState } from './usePerpsConnectionState';
import { useStreamValue } from './useStreamValue';

type Told = { market: PerpsMarketInfo | undefined } | { error: unknown };

/** The rules of a market: how finely its sizes are cut, and its highest leverage. */
export function usePerpsMarketData({ asset }: { asset: string | undefined }): {
  marketData: PerpsMarketInfo | null;
  isLoading: boolean;
  error: unknown;
} {
  const { isInitialized } = usePerpsConnectionState();
  const key = isInitialized && asset ? asset : undefined;
  const told = useStreamValue<Told>('market', key, (_stream, tell) => {
    let hasLeft = false;
    const answer = (value: Told) => {
      if (!hasLeft) tell(value);
    };
    getPerpsController()
      ?.getMarkets({ symbols: [asset ?? ''] })
      .then(
        (markets) => answer({ market: markets.find(({ name }) => name === asset) }),
        (error: unknown) => answer({ error }),
      );
    return () => {
      hasLeft = true;
    };
  });
  const error = told && 'error' in told ? told.error : null;
  const marketData = (told && 'market' in told && told.market) || null;
  return { marketData, isLoading: Boolean(asset) && !told, error };
}
