import { findByAddress } from '@nembra/predict-controller';
import { isSameAddress } from '@nembra/primitives';
import { hasTransactionType, isOnItsWay, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectPredictControllerState } from '~/selectors/predictController';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { usePredictAddress } from '../queries/selectedAccount';

/**
 * Whether the positions that the selected account can still claim on the screen are being claimed. A second claim would
 * be of the same positions.
 */
export function useIsClaiming(): boolean {
  const address = usePredictAddress();
  const isBeingClaimed = useSelector((state: RootState) =>
    selectTransactions(state).some(
      (transaction) =>
        isOnItsWay(transaction.status) &&
        hasTransactionType(transaction, [TransactionType.predictClaim]) &&
        isSameAddress(transaction.txParams.from, address ?? ''),
    ),
  );
  // The controller forgets claimed positions at once, but the screen only when it has read the venue's list again.
  const isClaimed = useSelector(
    (state: RootState) =>
      findByAddress(selectPredictControllerState(state).claimablePositions, address ?? '')?.length === 0,
  );
  return isBeingClaimed || isClaimed;
}
