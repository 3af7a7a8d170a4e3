import { TransactionType } from '@nembra/transaction-controller';
import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import type { ActivitySource } from '~/components/UI/Activity';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { selectHasMoved } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { predictActivityOptions } from '../queries/predictQueries';
import { mapPredictActivity } from './mapPredictActivity';

/** An account's bets, sales and claims, for its activity list. */
export function usePredictActivityItems(address: string | undefined): ActivitySource {
  const isEnabled = useSelector(selectPredictEnabledFlag);
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const { data, isError, isFetching, isFetchNextPageError, hasNextPage, fetchNextPage, refetch } = useInfiniteQuery({
    ...predictActivityOptions({ address: address ?? '' }),
    enabled: isEnabled && isAllowed && address !== undefined,
  });
  // New entries shift the pages, so an entry can be read twice.
  const items = useMemo(() => {
    const records = new Map(data?.pages.flat().map((activity) => [activity.id, activity]));
    return mapPredictActivity([...records.values()]);
  }, [data]);
  const hasFailed = isError && !isFetchNextPageError;
  // For a user who has never bet, nothing is missing from the list.
  const hasBet = useSelector(
    (state: RootState) => hasFailed && (items.length > 0 || selectHasMoved(state, PREDICT_TYPES)),
  );
  if (!isEnabled || !isAllowed) return {};
  return {
    items,
    gap: hasBet ? 'incomplete' : undefined,
    older: hasNextPage
      ? // A refresh and a request for the next page cancel each other.
        { isLoading: isFetching, hasFailed: isFetchNextPageError, load: () => void fetchNextPage() }
      : undefined,
    refresh: () => refetch(),
  };
}

const PREDICT_TYPES = [
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
  TransactionType.predictWithdraw,
  TransactionType.predictClaim,
] as const;
