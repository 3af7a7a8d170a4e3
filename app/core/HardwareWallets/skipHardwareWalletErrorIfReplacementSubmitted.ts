/*
 * Decides, for one transaction id, whether an error may be skipped. The returned function first
 * narrows the error to a disconnect, then looks in the TransactionController state for a submitted
 * or confirmed retry or cancel with the same nonce on the same chain. Both must hold: an error of
 * another kind, or an id that is not in the state, gives false.
 */
import { ErrorCode, HardwareWalletError } from '@nembra/hardware-wallet-sdk';
import { TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { isDisconnectError } from './errors/ledger';

const OUT: readonly string[] = [TransactionStatus.submitted, TransactionStatus.confirmed];
const REPLACEMENTS: readonly unknown[] = [TransactionType.retry, TransactionType.cancel];

/** Hides the error of a device that disconnected after this transaction's replacement was sent. */
export const skipHardwareWalletErrorIfReplacementSubmitted =
  (transactionId: string) =>
  (error: unknown): boolean => {
    if (!isPassingDisconnect(error)) return false;
    const { transactions } = EngineHolder.context.TransactionController.state;
    const replaced = transactions.find(({ id }) => id === transactionId);
    return (
      replaced !== undefined &&
      transactions.some(
        ({ id, type, status, chainId, txParams }) =>
          id !== transactionId &&
          REPLACEMENTS.includes(type) &&
          OUT.includes(status) &&
          txParams.nonce === replaced.txParams.nonce &&
          chainId === replaced.chainId,
      )
    );
  };

function isPassingDisconnect(error: unknown): boolean {
  if (isDisconnectError(error) || isDisconnectError((error as Error | undefined)?.cause)) return true;
  if (!HardwareWalletError.isHardwareWalletError(error)) return false;
  const { code, message } = error;
  // With the code Unknown, the message may be the name of a disconnect error, so it is tested as
  // if it were an error's name.
  return code === ErrorCode.DeviceDisconnected || (code === ErrorCode.Unknown && isDisconnectError({ name: message }));
}
