/*
 * Connects `placeFirstPrediction` to a component: it keeps the loading flag and the last error in
 * local state, and builds the success toast from the order's stake and outcome title. The `visit`
 * object is handed on as it is, and `placeFirstPrediction` writes the first balance into it.
 * Callers must therefore pass the same object for every attempt of one visit, or a retry would
 * measure the stake against a newer balance.
 */
import { formatPrice } from '@nembra/predict-controller';
import { useState } from 'react';
import { useStore } from 'react-redux';
import type { RootState } from '~/store/types';
import { useRewardsToast } from '../hooks/useRewardsToast';
import { interpolateFirstPredictOnUsTradeDescription } from './interpolateFirstPredictOnUsTradeDescription';
import { type FirstPrediction, type FirstPredictionVisit, placeFirstPrediction } from './placeFirstPrediction';

export type FirstPredictOnUsOrder = FirstPrediction & {
  tradeDescriptionTemplate: string;
  tradePlacedLabel: string;
};

/** Places the first prediction, and shows the result. */
export function useFirstPredictOnUsOrder({ visit }: { visit: FirstPredictionVisit }) {
  const store = useStore<RootState>();
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const [error, setError] = useState<Error | null>(null);
  const [isLoading, setIsLoading] = useState(false);

  const submitOrder = async (order: FirstPredictOnUsOrder): Promise<void> => {
    setIsLoading(true);
    setError(null);
    try {
      const { amountUsd, outcomeToken, tradeDescriptionTemplate, tradePlacedLabel } = order;
      await placeFirstPrediction(store, visit, order);
      const amount = formatPrice(amountUsd, { minimumDecimals: 2 });
      const { title } = outcomeToken;
      showToast(
        RewardsToastOptions.success(
          tradePlacedLabel,
          interpolateFirstPredictOnUsTradeDescription(tradeDescriptionTemplate, amount, title),
        ),
      );
    } catch (cause) {
      // Anything can be thrown, so other values are wrapped to keep `error` an `Error` or null.
      const failure = cause instanceof Error ? cause : new Error(String(cause));
      setError(failure);
      // The failure is both stored and thrown again, so callers of `submitOrder` must handle the
      // rejection.
      throw failure;
    } finally {
      setIsLoading(false);
    }
  };

  return { error, isLoading, submitOrder };
}
