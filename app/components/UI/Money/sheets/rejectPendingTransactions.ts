import { providerErrors } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Turns down every transaction that still waits for an answer: a new deposit would stand behind them in the queue. */
export function rejectPendingTransactions(): void {
  const { ApprovalController, TransactionController } = EngineHolder.context;
  for (const { id, status } of TransactionController.state.transactions ?? []) {
    if (status !== TransactionStatus.unapproved) continue;
    try {
      ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
    } catch (error) {
      AppLogger.error(error, 'Failed to reject pending transaction');
    }
  }
}
