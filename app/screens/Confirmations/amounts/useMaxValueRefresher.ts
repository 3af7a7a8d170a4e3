import { toHex } from '@nembra/primitives';
import { TransactionStatus, TransactionType, UserFeeLevel } from '@nembra/transaction-controller';
import { useEffect, useState } from 'react';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { AppLogger } from '~/util/logger';
import { updateEditableParams } from '~/util/transaction-controller';
import { least } from '../fees/calculateFee';
import { useFeeCalculations } from '../fees/useFeeCalculations';
import { useIsInternalConfirmation } from '../request/useConfirmationRequest';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { fetchUncommittedBalance } from './fetchUncommittedBalance';
import { useAccountNativeBalance } from './useAccountNativeBalance';

/**
 * Keeps a maximum amount of the native coin at the balance minus the fee. It falls by itself, but rises only when the
 * user chooses a lower fee. Returns whether the displayed amount is about to change.
 */
export function useMaxValueRefresher(maxValueMode: boolean): boolean {
  const transaction = useTransactionMetadataOrThrow();
  const { id, chainId, status, txParams, type, userFeeLevel } = transaction;
  const isOn = useIsInternalConfirmation() && maxValueMode && type === TransactionType.simpleSend;
  const { from, gas, gasPrice, maxFeePerGas } = txParams;
  const currentWei = BigInt(txParams.value ?? 0);
  const { maxFeeWei } = useFeeCalculations(transaction);
  // A transaction cannot cap its layer-1 fee, and the node refuses it if one wei is missing, so twice that fee is kept
  // back.
  const isPaidOtherwise = Boolean(transaction.isGasFeeSponsored || transaction.selectedGasFeeToken);
  const keptWei = isPaidOtherwise ? 0n : maxFeeWei + BigInt(transaction.layer1GasFee ?? 0);

  // Coins that arrive after the user chose the maximum are not included.
  const [budgetWei, setBudgetWei] = useState(currentWei + maxFeeWei);
  const balance = useAccountNativeBalance(chainId, isOn ? from : undefined);
  const uncommitted = useAsyncResult(
    async () => (isOn ? fetchUncommittedBalance(chainId, from) : undefined),
    [isOn, chainId, from],
  );
  const balanceWei = balance.isKnown && !balance.isLoading ? BigInt(balance.balanceWeiInHex) : budgetWei;
  const availableWei = least(balanceWei, uncommitted.value ?? balanceWei);
  if (availableWei < budgetWei) setBudgetWei(availableWei);

  // The highest fee seen for this choice. If the amount also followed a falling fee, it would change with every block.
  const choice = [
    isPaidOtherwise,
    userFeeLevel,
    gas,
    userFeeLevel === UserFeeLevel.CUSTOM && (maxFeePerGas ?? gasPrice),
  ].join();
  const [reserve, setReserve] = useState({ choice, feeWei: keptWei });
  if (choice !== reserve.choice || keptWei > reserve.feeWei) setReserve({ choice, feeWei: keptWei });

  const [refused, setRefused] = useState<string>();
  const valueWei = budgetWei - reserve.feeWei;
  const isOutdated = isOn && status === TransactionStatus.unapproved && valueWei > 0n && valueWei !== currentWei;
  const value = isOutdated && toHex(valueWei) !== refused ? toHex(valueWei) : undefined;

  useEffect(() => {
    if (!value) return;
    updateEditableParams(id, { value, updateType: false }).catch((error) => {
      AppLogger.log('The amount could not follow the fee', error);
      setRefused(value);
    });
  }, [id, value]);

  return value !== undefined || (isOn && (balance.isLoading || uncommitted.pending));
}
