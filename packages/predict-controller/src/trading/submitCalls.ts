import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type BatchCall, createBatchId, type TransactionMeta } from '@nembra/transaction-controller';
import { PREDICT_BALANCE_CHAIN_ID } from '../constants';
import type { PredictHost } from '../host';
import type { StartedTransaction } from './records';

export type CallsToSubmit = { from: Hex; transactions: BatchCall[] };

/**
 * Shows the user calls to confirm, and resolves once they are shown. A single call stays an ordinary transaction: every
 * account can send it, and another token can pay for it.
 */
export async function submitCalls(
  { messenger }: PredictHost,
  { from, transactions }: CallsToSubmit,
): Promise<StartedTransaction> {
  const networkClientId = messenger.call('NetworkController:findNetworkClientIdByChainId', PREDICT_BALANCE_CHAIN_ID);
  const batchId = createBatchId();
  const shared = { networkClientId, batchId, origin: ORIGIN_NEMBRA, isInternal: true, requireApproval: true };
  const [call] = transactions;
  if (call && transactions.length === 1) {
    const { params, type } = call;
    const added = await messenger.call(
      'TransactionController:addTransaction',
      { value: '0x0', ...params, from },
      { ...shared, type },
    );
    return { batchId, transactionId: added.transactionMeta.id };
  }

  return new Promise((resolve, reject) => {
    const onAdded = (transactionMeta: TransactionMeta) => {
      if (transactionMeta.batchId !== batchId) return;
      messenger.unsubscribe('TransactionController:unapprovedTransactionAdded', onAdded);
      resolve({ batchId, transactionId: transactionMeta.id });
    };
    messenger.subscribe('TransactionController:unapprovedTransactionAdded', onAdded);
    messenger.call('TransactionController:addTransactionBatch', { ...shared, from, transactions }).catch((error) => {
      messenger.unsubscribe('TransactionController:unapprovedTransactionAdded', onAdded);
      reject(error);
    });
  });
}
