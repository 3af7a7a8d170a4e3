import { isNativeAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';

type PendingTxActionVisibility = { showSpeedUpCancel: boolean; showQRSign: boolean; showLedgerSign: boolean };

export function getPendingTxActionVisibility(
  { status, type, isAwaitingSigner, isExternalSign, isSmartTransaction, selectedGasFeeToken }: TransactionMeta,
  { isQRHardwareAccount = false, isLedgerAccount = false } = {},
): PendingTxActionVisibility {
  const paysWithToken = selectedGasFeeToken !== undefined && !isNativeAddress(selectedGasFeeToken);
  // While the hardware wallet is signing, its own sheet offers the actions.
  const isUnsigned = status === TransactionStatus.approved && isAwaitingSigner === true;
  return {
    // Before it is submitted, a transaction has no nonce, and a replacement would be a second payment.
    showSpeedUpCancel:
      status === TransactionStatus.submitted &&
      !isSmartTransaction &&
      // Sent by a relay with its own nonce.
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
