import { getPerpsController } from '~/core/Perps';
import { usePerpsLivePositions } from './usePerpsLiveAccount';

/** The leverage for the next order in a market: that of the open position, or the last one used. */
export function useMarketLeverage(symbol: string): number {
  const position = usePerpsLivePositions({ throttleMs: 1_000 }).positions.find((one) => one.symbol === symbol);
  return position?.leverage.value ?? getPerpsController()?.getTradeConfiguration(symbol)?.leverage ?? 1;
}
