import type { PriceMap, PriceUpdate } from '~/core/Perps';
import { useStreamValue } from './useStreamValue';

const NO_PRICES: PriceMap = Object.freeze({});

/** The live prices of the given markets by symbol, updated at most once per `throttleMs`. */
export function usePerpsLivePrices({
  symbols,
  throttleMs = 1_000,
}: {
  symbols: readonly string[];
  throttleMs?: number;
}): PriceMap {
  const key = symbols.length > 0 ? `${throttleMs}|${symbols.join(',')}` : undefined;
  const prices = useStreamValue<PriceMap>('market', key, (stream, callback) =>
    stream.prices.subscribeToSymbols({ symbols, throttleMs, callback }),
  );
  return prices ?? NO_PRICES;
}

/** Live prices, optionally with open interest and volume, which need a separate feed for each market. */
export function usePerpsPrices(
  symbols: readonly string[],
  { includeMarketData = false, throttleMs = 1_000 }: { includeMarketData?: boolean; throttleMs?: number } = {},
): PriceMap {
  const isDetailed = includeMarketData && symbols.length > 0;
  const prices = usePerpsLivePrices({ symbols: includeMarketData ? [] : symbols, throttleMs });
  const key = isDetailed ? `${throttleMs}|${symbols.join(',')}` : undefined;
  const detailed = useStreamValue<PriceMap>('market', key, (stream, callback) =>
    stream.focusedPrice.subscribeToSymbols({ symbols, throttleMs, callback }),
  );
  return includeMarketData ? (detailed ?? NO_PRICES) : prices;
}

/** The live price of the visible market, with its open interest and volume. */
export function usePerpsLiveFocusedPrice({
  symbol,
  enabled = true,
}: {
  symbol: string;
  enabled?: boolean;
}): PriceUpdate | undefined {
  return useStreamValue<PriceUpdate | undefined>('market', (enabled && symbol) || undefined, (stream, callback) =>
    stream.focusedPrice.subscribeToSymbol({ symbol, callback }),
  );
}
