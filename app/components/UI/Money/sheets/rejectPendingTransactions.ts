import { providerErrors } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Rejects every transaction that waits for the user's confirmation: a new deposit would queue behind them. */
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
