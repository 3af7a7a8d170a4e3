import { toHex } from '@nembra/primitives';
import { TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { useEffect, useState } from 'react';
import { AppLogger } from '~/util/logger';
import { updateEditableParams } from '~/util/transaction-controller';
import { useFeeCalculations } from '../fees/useFeeCalculations';
import { useIsInternalConfirmation } from '../request/useConfirmationRequest';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { useAccountNativeBalance } from './useAccountNativeBalance';

/** Keeps "all of my coins" at what the fee leaves. Tells whether the amount on the screen is about to change. */
export function useMaxValueRefresher(maxValueMode: boolean): boolean {
  const transaction = useTransactionMetadataRequest();
  const isOn = useIsInternalConfirmation() && maxValueMode && transaction?.type === TransactionType.simpleSend;
  const balance = useAccountNativeBalance(transaction?.chainId, isOn ? transaction.txParams.from : undefined);
  const { maxFeeWei } = useFeeCalculations(transaction);
  const balanceWei = balance.isKnown && !balance.isLoading ? BigInt(balance.balanceWeiInHex) : undefined;

  // Coins that arrive while the user reads are not part of what they chose to send.
  const [budgetWei, setBudgetWei] = useState(balanceWei);
  if (balanceWei !== undefined && (budgetWei === undefined || balanceWei < budgetWei)) setBudgetWei(balanceWei);

  const [refused, setRefused] = useState<string>();
  const valueWei = (budgetWei ?? 0n) - maxFeeWei;
  const isOutdated =
    isOn &&
    transaction.status === TransactionStatus.unapproved &&
    valueWei > 0n &&
    valueWei !== BigInt(transaction.txParams.value ?? 0);
  const value = isOutdated && toHex(valueWei) !== refused ? toHex(valueWei) : undefined;
  const id = transaction?.id;

  useEffect(() => {
    if (!id || !value) return;
    updateEditableParams(id, { value, updateType: false }).catch((error) => {
      AppLogger.log('The amount could not follow the fee', error);
      setRefused(value);
    });
  }, [id, value]);

  return value !== undefined || (isOn && balance.isLoading);
}
