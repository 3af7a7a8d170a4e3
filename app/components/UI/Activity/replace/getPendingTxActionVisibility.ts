import { isNativeAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';

type PendingTxActionVisibility = { showSpeedUpCancel: boolean; showQRSign: boolean; showLedgerSign: boolean };

export function getPendingTxActionVisibility(
  { status, type, isAwaitingSigner, isExternalSign, isSmartTransaction, selectedGasFeeToken }: TransactionMeta,
  { isQRHardwareAccount = false, isLedgerAccount = false } = {},
): PendingTxActionVisibility {
  const paysWithToken = selectedGasFeeToken !== undefined && !isNativeAddress(selectedGasFeeToken);
  // While its device is asked, the sheet of the device offers all there is to do.
  const isUnsigned = status === TransactionStatus.approved && isAwaitingSigner === true;
  return {
    // Before it is submitted it has no nonce, and a replacement would be a second payment.
    showSpeedUpCancel:
      status === TransactionStatus.submitted &&
      !isSmartTransaction &&
      // A relay has sent it with a nonce of its own.
      !isExternalSign &&
      type !== TransactionType.bridge &&
      !paysWithToken,
    showQRSign: isUnsigned && isQRHardwareAccount,
    showLedgerSign: isUnsigned && isLedgerAccount,
  };
}

export function hasAnyPendingTxAction(visibility: PendingTxActionVisibility): boolean {
  return Object.values(visibility).some(Boolean);
}
