import { isNativeAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';

type PendingTxActionVisibility = { showSpeedUpCancel: boolean; showQRSign: boolean; showLedgerSign: boolean };

export function getPendingTxActionVisibility(
  { status, type, isExternalSign, isSmartTransaction, selectedGasFeeToken }: TransactionMeta,
  { isQRHardwareAccount = false, isLedgerAccount = false } = {},
): PendingTxActionVisibility {
  const paysWithToken = selectedGasFeeToken !== undefined && !isNativeAddress(selectedGasFeeToken);
  const isApproved = status === TransactionStatus.approved;
  return {
    // Before it is submitted it has no nonce, and a replacement would be a second payment.
    showSpeedUpCancel:
      status === TransactionStatus.submitted &&
      !isSmartTransaction &&
      // A relay has sent it with a nonce of its own.
      !isExternalSign &&
      type !== TransactionType.bridge &&
      !paysWithToken,
    showQRSign: isApproved && isQRHardwareAccount,
    showLedgerSign: isApproved && isLedgerAccount,
  };
}

export function hasAnyPendingTxAction(visibility: PendingTxActionVisibility): boolean {
  return Object.values(visibility).some(Boolean);
}
