import { isFinalStatus } from '@nembra/transaction-controller';
import {
  handleTransactionApprovedForMoneyAccount,
  handleUnapprovedTransactionAddedForMoneyAccount,
  noteLeftPayments,
} from '~/core/MoneyAccount';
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
  // Speed-ups and cancellations are never approved, so they are handled once they are submitted.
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
  // The money account's rules are loaded with the first transaction, to keep them out of the start.
  messenger.subscribe('TransactionController:unapprovedTransactionAdded', (transaction) =>
    handleUnapprovedTransactionAddedForMoneyAccount(transaction),
  );
  messenger.subscribe('TransactionController:transactionApproved', () => handleTransactionApprovedForMoneyAccount());
  messenger.subscribe('TransactionController:transactionConfirmed', () => noteLeftPayments());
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

  // The transactions that an earlier run sent and that are not final yet.
  for (const transaction of messenger.call('TransactionController:getState').transactions) {
    if ((transaction.hash || transaction.relay) && !isFinalStatus(transaction.status))
      handleShowNotification(transaction);
  }
}
