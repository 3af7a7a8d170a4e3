import { toast } from '@nembra/design-system';
import { isUserRejection } from '@nembra/primitives';
import { BatchStoppedError } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { describeObstacle } from '~/util/describeObstacle';
import { AppLogger } from '~/util/logger';

/** Has its device sign what an earlier run of the app left unsigned, and sends it. The device's sheet leads through it. */
export async function signWaitingTransaction(transactionId: string): Promise<void> {
  const { TransactionController } = EngineHolder.context;
  const record = TransactionController.state.transactions.find(({ id }) => id === transactionId);
  // A second press comes before the row has been drawn anew, and has not failed.
  if (!record?.isAwaitingSigner) return;
  try {
    await TransactionController.signWaitingTransaction(transactionId);
  } catch (error) {
    // Who refuses on the device knows it, and what the device could not do stands on its sheet.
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

/** Nothing has left and nothing was signed, so that this costs no fee. */
export function cancelUnsignedTransaction(transactionId: string): void {
  EngineHolder.context.TransactionController.cancelTransaction(transactionId);
}
