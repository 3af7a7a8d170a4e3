import type { PerpsOrderBook } from '@nembra/perps-controller';
import { selectOrderBookGrouping } from '@nembra/perps-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { getAggregatedOrderBookConnection, getPerpsController } from '~/core/Perps';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { usePerpsConnectionState } from '../hooks/usePerpsConnectionState';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { useStreamValue } from '../hooks/useStreamValue';
import {
  calculateAggregationParams,
  type GroupedBook,
  getGroupingSteps,
  getOrderBookPriceFormat,
  groupOrderBook,
  type OrderBookPriceFormat,
} from './orderBookGrouping';

/** The price step that the user has chosen for a market. */
export function usePerpsOrderBookGrouping(symbol: string): {
  savedGrouping: number | undefined;
  saveGrouping(grouping: number): void;
} {
  const savedGrouping = useSelector((state: RootState) => {
    const perps = selectPerpsControllerState(state);
    return perps && selectOrderBookGrouping(perps, symbol);
  });
  return useMemo(
    () => ({
      savedGrouping,
      saveGrouping: (grouping) => getPerpsController()?.saveOrderBookGrouping(symbol, grouping),
    }),
    [savedGrouping, symbol],
  );
}

/** The number of levels per side in the exchange's grouped book. */
const ALL_LEVELS = 20;
/** Faster updates would be unreadable. */
const PAUSE_MS = 250;
const RETRY_MS = 3000;

export type ShownOrderBook = {
  /** Absent until the first book has arrived. */
  book?: GroupedBook;
  hasFailed: boolean;
  step?: number;
  steps: readonly number[];
  setStep(step: number): void;
  format: OrderBookPriceFormat | null;
};

/**
 * A market's live order book in the chosen price steps. Updates pause while another screen is open, the app is in the
 * background or the wallet is locked.
 */
export function useGroupedOrderBook(symbol: string, levels: number): ShownOrderBook {
  const isFocused = useIsFocused();
  // The book uses its own socket, which must close together with the main connection.
  const { isConnected, isConnecting } = usePerpsConnectionState();
  const isAwake = isConnected || isConnecting;
  const { marketData } = usePerpsMarketData({ asset: symbol });
  const price = Number(usePerpsLivePrices({ symbols: [symbol], throttleMs: 2000 })[symbol]?.price) || 0;
  const { savedGrouping, saveGrouping } = usePerpsOrderBookGrouping(symbol);
  const szDecimals = marketData?.szDecimals;
  const steps = useMemo(() => getGroupingSteps(price, szDecimals), [price, szDecimals]);
  // After a large price change, the saved step may no longer be available.
  const step = savedGrouping !== undefined && steps.includes(savedGrouping) ? savedGrouping : steps[0];
  const { nSigFigs, mantissa } = calculateAggregationParams(step ?? 0, price);

  const [attempt, setAttempt] = useState(0);
  const key = isFocused && isAwake && step ? [symbol, nSigFigs, mantissa, attempt].join('|') : undefined;
  const told = useStreamValue<{ book?: PerpsOrderBook; isBroken?: boolean }>('market', key, (_stream, tell) => {
    let latest: PerpsOrderBook | undefined;
    let pause: ReturnType<typeof setTimeout> | undefined;
    const deliver = () => {
      pause = undefined;
      if (!latest) return;
      tell({ book: latest });
      latest = undefined;
      pause = setTimeout(deliver, PAUSE_MS);
    };
    const leave = getAggregatedOrderBookConnection().subscribe({
      symbol,
      nSigFigs,
      mantissa,
      levels: ALL_LEVELS,
      callback: (book) => {
        latest = book;
        if (!pause) deliver();
      },
      onError: () => tell({ isBroken: true }),
    });
    return () => {
      clearTimeout(pause);
      leave();
    };
  });
  const isBroken = told?.isBroken ?? false;
  useEffect(() => {
    if (!isBroken) return;
    const timer = setTimeout(() => setAttempt((count) => count + 1), RETRY_MS);
    return () => clearTimeout(timer);
  }, [isBroken]);

  const book = useMemo(() => told?.book && groupOrderBook(told.book, step, levels), [told?.book, step, levels]);
  const format = useMemo(() => getOrderBookPriceFormat(step, price, szDecimals), [step, price, szDecimals]);
  return { book, hasFailed: isBroken || (attempt > 0 && !told), step, steps, setStep: saveGrouping, format };
}
