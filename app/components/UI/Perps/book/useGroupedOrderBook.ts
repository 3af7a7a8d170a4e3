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

/** The step that the user has chosen for a market. */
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

/** What the exchange gives of a gathered book on each side. */
const ALL_LEVELS = 20;
/** Faster than this nobody reads. */
const PAUSE_MS = 250;
const RETRY_MS = 3000;

export type ShownOrderBook = {
  /** Nothing until the first one has come. */
  book?: GroupedBook;
  hasFailed: boolean;
  step?: number;
  steps: readonly number[];
  setStep(step: number): void;
  format: OrderBookPriceFormat | null;
};

/** The live book of a market in the steps that the user has chosen. It rests while another screen is in front, and while the wallet is locked or away. */
export function useGroupedOrderBook(symbol: string, levels: number): ShownOrderBook {
  const isFocused = useIsFocused();
  // Its socket is another one than that of the prices, and must not outlive it.
  const { isConnected, isConnecting } = usePerpsConnectionState();
  const isAwake = isConnected || isConnecting;
  const { marketData } = usePerpsMarketData({ asset: symbol });
  const price = Number(usePerpsLivePrices({ symbols: [symbol], throttleMs: 2000 })[symbol]?.price) || 0;
  const { savedGrouping, saveGrouping } = usePerpsOrderBookGrouping(symbol);
  const szDecimals = marketData?.szDecimals;
  const steps = useMemo(() => getGroupingSteps(price, szDecimals), [price, szDecimals]);
  // A price that has moved far leaves no use for an old choice.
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
