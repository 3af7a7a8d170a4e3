import { useFocusEffect } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { finishSpendingDelegation } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import {
  selectCardHomeData,
  selectCardHomeDataReadAt,
  selectCardHomeDataStatus,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';
import { AppLogger } from '~/util/logger';
import { isMoneyAccountEntry } from '~/util/money';
import { cardQueries } from '../queries/cardQueries';
import { useIsCardDataOutdated } from './useIsCardDataOutdated';

const MAKING_INTERVAL_MS = 5 * SECOND;

/** Returns the card's data. They are read when a screen gets the focus, and after every sign-in or sign-out. */
export function useCardHomeData() {
  const data = useSelector(selectCardHomeData);
  const status = useSelector(selectCardHomeDataStatus);
  const readAt = useSelector(selectCardHomeDataReadAt);
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const queryClient = useQueryClient();
  const isIdle = status === 'idle';
  // The first request after a start shows no error if it fails.
  const isOutdated = useIsCardDataOutdated();

  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: cleared data has to be loaded again.
    useCallback(() => {
      void queryClient.invalidateQueries({ queryKey: cardQueries.transactions.keys.all() });
    }, [isIdle, isAuthenticated, queryClient]),
  );
  useFocusEffect(
    useCallback(() => {
      if (isAuthenticated) void reportApproval();
    }, [isAuthenticated]),
  );
  const isBeingMade = data?.alerts.some(({ type }) => type === 'card_provisioning') === true;
  useFocusEffect(
    useCallback(() => {
      if (!isBeingMade) return;
      const timer = setInterval(
        () => void EngineHolder.context.CardController.fetchCardHomeData({ force: true }),
        MAKING_INTERVAL_MS,
      );
      return () => clearInterval(timer);
    }, [isBeingMade]),
  );

  const retry = useCallback(async () => {
    void queryClient.invalidateQueries({ queryKey: cardQueries.transactions.keys.all() });
    await EngineHolder.context.CardController.fetchCardHomeData({ force: true });
  }, [queryClient]);
  return {
    data,
    isOld: data !== null && (status === 'error' || isOutdated),
    hasFailed: status === 'error' && data === null,
    readAt,
    isAuthenticated,
    retry,
  };
}

/** Reports an approval to the issuer that the app could not report before it ended. */
async function reportApproval(): Promise<void> {
  const { CardController } = EngineHolder.context;
  const { pendingFunding } = CardController;
  if (!pendingFunding) return;
  const { caipChainId, currency } = pendingFunding;
  const findLink = () =>
    CardController.state.cardHomeData?.fundingAssets.find(
      ({ chainId, symbol, spendingCap }) =>
        isMoneyAccountEntry({ caipChainId: chainId, symbol }) && Number(spendingCap) > 0,
    );
  try {
    // Right after a sign-in, it is not known yet whether the account was linked before.
    if (!CardController.state.cardHomeData) await CardController.fetchCardHomeData();
    const wasLinked = findLink() !== undefined;
    await finishSpendingDelegation();
    CardController.invalidateFetch();
    await CardController.fetchCardHomeData({ force: true });
    const link = findLink();
    // A card that was linked to the money account pays from it first.
    if (link && !wasLinked && isMoneyAccountEntry({ caipChainId, symbol: currency })) {
      await CardController.updateAssetPriority(link, CardController.state.cardHomeData?.fundingAssets ?? []);
    }
  } catch (error) {
    AppLogger.error(error, 'An approval for the card could not be reported');
  }
}
