import type { RelatedAsset } from '@nembra/ai-digest-controller';
import { useIsFocused } from '@react-navigation/native';
import { useMemo, useRef } from 'react';
import { useSelector } from 'react-redux';
import { usePerpsLivePrices, usePerpsMarkets } from '~/components/UI/Perps';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { getPerpsSymbols, mergeLivePrices, type PerpsPriceBySymbol } from './prices';

const THROTTLE_MS = 3_000;
const NO_SYMBOLS: readonly string[] = [];

/** Live prices of the markets in the news. They are subscribed to only while the screen is focused. */
export function useWhatsHappeningAssetPrices(relatedAssets: readonly RelatedAsset[]): {
  perpsPriceBySymbol: PerpsPriceBySymbol;
} {
  const isFocused = useIsFocused();
  const isOffered = useSelector(selectPerpsEnabledFlag);
  const symbols = useMemo(() => getPerpsSymbols(relatedAssets), [relatedAssets]);
  const live = usePerpsLivePrices({ symbols: isFocused && isOffered ? symbols : NO_SYMBOLS, throttleMs: THROTTLE_MS });
  const lastGood = useRef<PerpsPriceBySymbol>(new Map());
  const perpsPriceBySymbol = useMemo(() => {
    const merged = mergeLivePrices(symbols, live, lastGood.current);
    lastGood.current = new Map([...merged].filter(([, { price }]) => Number.isFinite(price)));
    return merged;
  }, [symbols, live]);
  return { perpsPriceBySymbol };
}

export function useTradablePerpsMarketSymbols(): { tradableSymbols: ReadonlySet<string>; isLoading: boolean } {
  const isOffered = useSelector(selectPerpsEnabledFlag);
  const isFocused = useIsFocused();
  const { markets, isLoading } = usePerpsMarkets({ isEnabled: isOffered && isFocused });
  const tradableSymbols = useMemo(() => new Set(markets.map(({ symbol }) => symbol)), [markets]);
  return { tradableSymbols, isLoading: isOffered && isLoading };
}
