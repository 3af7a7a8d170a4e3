import { useStreamValue } from './useStreamValue';

/** Whether a market's open interest has reached its cap, so that the exchange accepts no new positions. */
export function usePerpsOICap(symbol: string | undefined): { isAtCap: boolean; isLoading: boolean } {
  const symbols = useStreamValue<string[]>('account', symbol && 'oiCaps', (stream, callback) =>
    stream.oiCaps.subscribe({ callback, throttleMs: 0 }),
  );
  return { isAtCap: Boolean(symbol && symbols?.includes(symbol)), isLoading: !symbols };
}
