import { isFinalStatus } from '@nembra/transaction-controller';
import { handleUnapprovedTransactionAddedForMoneyAccount } from '~/core/MoneyAccount';
import { handleShowNotification, NotificationManager } from '~/core/NotificationManager';
import { ReduxService } from '~/core/redux/ReduxService';
import {
  handleTransactionAddedEventForMetrics,
  handleTransactionApprovedEventForMetrics,
  handleTransactionFinalizedEventForMetrics,
  handleTransactionRejectedEventForMetrics,
  handleTransactionSubmittedEventForMetrics,
  type MetricsContext,
} from '~/core/TransactionMetrics';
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

  const metrics: MetricsContext = { getState: () => ReduxService.store.getState(), initMessenger: messenger };
  messenger.subscribe('TransactionController:unapprovedTransactionAdded', (transactionMeta) => {
    void handleTransactionAddedEventForMetrics(transactionMeta, metrics);
  });
  // Read only when there is one: the rules of the money account have no place in the start.
  messenger.subscribe('TransactionController:unapprovedTransactionAdded', (transaction) =>
    handleUnapprovedTransactionAddedForMoneyAccount(transaction),
  );
  messenger.subscribe('TransactionController:transactionApproved', ({ transactionMeta }) => {
    void handleTransactionApprovedEventForMetrics(transactionMeta, metrics);
  });
  messenger.subscribe('TransactionController:transactionSubmitted', ({ transactionMeta }) => {
    void handleTransactionSubmittedEventForMetrics(transactionMeta, metrics);
  });
  messenger.subscribe('TransactionController:transactionRejected', ({ transactionMeta }) => {
    void handleTransactionRejectedEventForMetrics(transactionMeta, metrics);
  });
  messenger.subscribe('TransactionController:transactionConfirmed', (transactionMeta) => {
    void handleTransactionFinalizedEventForMetrics(transactionMeta, metrics);
  });
  for (const name of ['Dropped', 'Failed'] as const) {
    messenger.subscribe(`TransactionController:transaction${name}`, ({ transactionMeta }) => {
      void handleTransactionFinalizedEventForMetrics(transactionMeta, metrics);
    });
  }

  // What an earlier run left on its way.
  for (const transaction of messenger.call('TransactionController:getState').transactions) {
    if ((transaction.hash || transaction.relay) && !isFinalStatus(transaction.status))
      handleShowNotification(transaction);
  }
}
