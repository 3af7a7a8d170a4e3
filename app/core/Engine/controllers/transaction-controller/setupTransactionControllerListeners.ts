import { isFinalStatus } from '@nembra/transaction-controller';
import { handleShowNotification, NotificationManager } from '~/core/NotificationManager';
import type { EngineMessenger } from '../../types';

export function setupTransactionControllerListeners({ messenger }: { messenger: EngineMessenger }): void {
  messenger.subscribe('TransactionController:transactionApproved', ({ transactionMeta }) =>
    handleShowNotification(transactionMeta),
  );
  // A speed-up or a cancel is never approved: it begins here.
  messenger.subscribe('TransactionController:transactionSubmitted', ({ transactionMeta }) =>
    handleShowNotification(transactionMeta),
  );
  messenger.subscribe('TransactionController:transactionStatusUpdated', ({ transactionMeta }) =>
    NotificationManager.onTransactionStatusUpdated(transactionMeta),
  );

  // What an earlier run left on its way.
  for (const transaction of messenger.call('TransactionController:getState').transactions) {
    if (transaction.hash && !isFinalStatus(transaction.status)) handleShowNotification(transaction);
  }
}
