import { correctedNow } from '@nembra/controller-host';
import {
  filterMarketsByQuery,
  type PerpsControllerState,
  type PerpsMarketData,
  VALIDATION_THRESHOLDS,
} from '@nembra/perps-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { AppState } from 'react-native';
import { useSelector } from 'react-redux';
import { useTexts } from '~/locales/useTexts';
import { selectPerpsTerminalBackendEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { usePerpsPrices } from '../hooks/usePerpsPrices';
import { type CategoryEntry, getPresentCategories, isRecentlyListed } from './marketRules';

/** Reads the perps controller's state, which is undefined until the controller has been created. */
export function usePerpsSelector<Value>(selector: (state: PerpsControllerState | undefined) => Value): Value {
  return useSelector((state: RootState) => selector(selectPerpsControllerState(state)));
}

/** The categories that have markets. */
export function usePerpsCategories(): CategoryEntry[] {
  const { markets } = usePerpsMarkets();
  const texts = useTexts();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the labels depend on the language.
  return useMemo(() => getPresentCategories(markets), [markets, texts]);
}

export function usePerpsSearch<Market extends PerpsMarketData>({
  markets,
  initialSearch = '',
}: {
  markets: readonly Market[];
  initialSearch?: string;
}) {
  const [searchQuery, setSearchQuery] = useState(initialSearch);
  const filteredMarkets = useMemo(
    () => (searchQuery.trim() ? filterMarketsByQuery([...markets], searchQuery) : markets),
    [markets, searchQuery],
  );
  const clearSearch = useCallback(() => setSearchQuery(''), []);
  return { searchQuery, setSearchQuery, filteredMarkets, clearSearch };
}

/** The time of the last visit to the screen, so that its content does not change while the user looks at it. */
export function useNowOnScreenFocus(): number {
  const [now, setNow] = useState(correctedNow);
  const renew = useCallback(() => setNow(correctedNow()), []);
  useFocusEffect(renew);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') renew();
    });
    return () => subscription.remove();
  }, [renew]);
  return now;
}

/** Whether any market was listed recently. Only the terminal provides the listing times. */
export function useHasNewMarkets(): boolean {
  const isTold = useSelector(selectPerpsTerminalBackendEnabledFlag);
  const { markets } = usePerpsMarkets();
  const now = useNowOnScreenFocus();
  return useMemo(
    () => isTold && markets.some(({ listedAt }) => isRecentlyListed(listedAt, now)),
    [isTold, markets, now],
  );
}

/** Whether the market price is far from the mark price, at which positions are valued. */
export function useIsPriceDeviatedAboveThreshold(symbol: string | undefined) {
  const prices = usePerpsPrices(symbol ? [symbol] : [], { includeMarketData: false, throttleMs: 1_000 });
  const update = symbol ? prices[symbol] : undefined;
  const price = Number.parseFloat(update?.price ?? '');
  const mark = Number.parseFloat(update?.markPrice ?? '');
  const isDeviatedAboveThreshold =
    price > 0 && mark > 0 && Math.abs(price - mark) / mark > VALIDATION_THRESHOLDS.PriceDeviation;
  return { isDeviatedAboveThreshold, isLoading: !update };
}
