import type { PredictMarketRecord, PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';
import { useState } from 'react';
import { useDispatch, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import {
  markFirstPredictionOnUsOrderExecuted,
  markFirstPredictionOnUsOrderFailed,
  markFirstPredictionOnUsOutcomeOpened,
} from '~/reducers/rewards';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { useRewardsToast } from '../hooks/useRewardsToast';
import { interpolateFirstPredictOnUsTradeDescription } from './interpolateFirstPredictOnUsTradeDescription';

export type FirstPredictOnUsOrder = {
  /** What the programme pays, in dollars. */
  amountUsd: number;
  market: PredictMarketRecord;
  outcome: PredictOutcome;
  outcomeToken: PredictOutcomeToken;
  tradeDescriptionTemplate: string;
  tradePlacedLabel: string;
};

/** Has the programme pay the stake, and places a prediction that costs no more than it. */
export function useFirstPredictOnUsOrder() {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const [error, setError] = useState<Error | null>(null);
  const [isLoading, setIsLoading] = useState(false);

  const submitOrder = async (order: FirstPredictOnUsOrder): Promise<void> => {
    setIsLoading(true);
    setError(null);
    try {
      const { amountUsd, outcomeToken, tradeDescriptionTemplate, tradePlacedLabel } = order;
      await place(order);
      const amount = `$${amountUsd.toFixed(2)}`;
      const { title } = outcomeToken;
      showToast(
        RewardsToastOptions.success(
          tradePlacedLabel,
          interpolateFirstPredictOnUsTradeDescription(tradeDescriptionTemplate, amount, title),
        ),
      );
    } catch (cause) {
      const failure = cause instanceof Error ? cause : new Error(String(cause));
      setError(failure);
      throw failure;
    } finally {
      setIsLoading(false);
    }
  };

  async function place({ amountUsd, market, outcome, outcomeToken }: FirstPredictOnUsOrder): Promise<void> {
    const { PredictController, RewardsController } = EngineHolder.context;
    const owner = selectSelectedAccountGroupEvmInternalAccount(store.getState());
    const subscriptionId = selectActiveRewardsAccount(store.getState())?.subscriptionId;
    if (!owner || !subscriptionId) throw new Error('The selected account takes no part in the rewards');
    const choice = { marketId: market.id, outcome: outcomeToken.title };

    const { address: predictAccountAddress } = await PredictController.getAccountState();
    const paid = await RewardsController.payFirstPredictionStake({
      owner,
      predictAccountAddress,
      subscriptionId,
    }).catch((cause) => {
      // Nothing has been paid or placed: the offer stands.
      dispatch(markFirstPredictionOnUsOutcomeOpened(choice));
      throw cause;
    });
    try {
      // The venue's fees come out of the stake too: none of it is the member's own money.
      const preview = await PredictController.previewMaxBuyOrder({
        marketId: market.id,
        outcomeId: outcome.id,
        outcomeTokenId: outcomeToken.id,
        availableBalance: Math.min(paid.amountUsd, amountUsd),
      });
      if (!preview) throw new Error('The stake buys nothing at this price');
      const isOwnerSelected = selectSelectedAccountGroupEvmInternalAccount(store.getState())?.id === owner.id;
      if (!isOwnerSelected) throw new Error('Another account has been selected');
      const result = await PredictController.placeOrder({ preview });
      if (result.status !== 'success') throw new Error(result.status === 'error' ? result.error : result.status);
    } catch (cause) {
      dispatch(markFirstPredictionOnUsOrderFailed(choice));
      throw cause;
    }
    const { transactionHash } = paid;
    dispatch(markFirstPredictionOnUsOrderExecuted({ ...choice, predictAccountAddress, transactionHash }));
  }

  return { error, isLoading, submitOrder };
}
