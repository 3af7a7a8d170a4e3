import { getPerpsController } from '~/core/Perps';
import { usePerpsLivePositions } from './usePerpsLiveAccount';

/** How far the next order in a market is levered: as its position is, or as the user had it last. */
export function useMarketLeverage(symbol: string): number {
  const position = usePerpsLivePositions({ throttleMs: 1_000 }).positions.find((one) => one.symbol === symbol);
  return position?.leverage.value ?? getPerpsController()?.getTradeConfiguration(symbol)?.leverage ?? 1;
}
