import { toast } from '@nembra/design-system';
import { isUserRejection } from '@nembra/primitives';
import { BatchStoppedError } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { describeObstacle } from '~/util/describeObstacle';
import { AppLogger } from '~/util/logger';

/**
 * Lets the hardware wallet sign a transaction left unsigned by an earlier run, and sends it. The device's sheet guides
 * the user.
 */
export async function signWaitingTransaction(transactionId: string): Promise<void> {
  const { TransactionController } = EngineHolder.context;
  const record = TransactionController.state.transactions.find(({ id }) => id === transactionId);
  // A second press may arrive before the row is redrawn; that is not an error.
  if (!record?.isAwaitingSigner) return;
  try {
    await TransactionController.signWaitingTransaction(transactionId);
  } catch (error) {
    // The user knows of a rejection on the device, and the device's sheet shows its errors.
    if (isUserRejection(error)) return;
    if (error instanceof BatchStoppedError) {
      toast({
        title: strings('transactions.fee_outdated'),
        description: strings('transactions.fee_outdated_description'),
        severity: 'warning',
      });
      return;
    }
    AppLogger.error(error, 'A waiting transaction was not sent');
    toast({ title: strings('transactions.not_sent'), description: describeObstacle(error), severity: 'danger' });
  }
}

/** Nothing was signed or sent, so this costs no fee. */
export function cancelUnsignedTransaction(transactionId: string): void {
  EngineHolder.context.TransactionController.cancelTransaction(transactionId);
}
