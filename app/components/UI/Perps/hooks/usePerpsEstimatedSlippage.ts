/*
 * Estimates slippage from the live order book, using the number of levels and the update rate set
 * in the shared performance configuration. Each new book or changed order input recalculates the
 * estimate.
 */
import { PERFORMANCE_CONFIG } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { calculateEstimatedSlippageBps } from '../maths/slippage';
import { usePerpsLiveOrderBook } from './usePerpsLiveOrderBook';

const { SlippageEstimateBookLevels, SlippageEstimateThrottleMs } = PERFORMANCE_CONFIG;

/** The estimated slippage of an order, compared with the middle price of the order book. */
export function usePerpsEstimatedSlippage({
  symbol,
  sizeUsd,
  isBuy,
  enabled = true,
}: {
  symbol: string;
  sizeUsd?: number;
  isBuy: boolean;
  enabled?: boolean;
}): { estimatedSlippageBps: number | null; isReady: boolean } {
  const { orderBook } = usePerpsLiveOrderBook({
    symbol,
    enabled,
    levels: SlippageEstimateBookLevels,
    throttleMs: SlippageEstimateThrottleMs,
  });
  // A missing or zero size gives null without a calculation.
  const estimatedSlippageBps = useMemo(
    () => (enabled && sizeUsd ? calculateEstimatedSlippageBps({ orderBook, sizeUsd, isBuy }) : null),
    [enabled, orderBook, sizeUsd, isBuy],
  );
  // Ready means that a book has arrived. The estimate can still be null then, for example with a
  // size of 0.
  return { estimatedSlippageBps, isReady: orderBook !== null };
}
