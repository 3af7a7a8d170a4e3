/*
 * Adds a batch and returns a promise for the transaction that it becomes. A fresh batch id links
 * the two halves: it goes out with the batch, and the listener ignores added transactions with
 * another id, so batches added at the same time are not mixed up.
 */
import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type BatchCall, createBatchId, type TransactionMeta } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { addTransactionBatch } from '~/util/transaction-controller';

type MoneyBatch = { from: Hex; chainId: Hex; transactions: BatchCall[] };

/**
 * Adds calls of the money account as a batch for the user to confirm. Resolves once the batch is added, not when it is
 * sent.
 */
export function addMoneyBatch({ chainId, from, transactions }: MoneyBatch): Promise<TransactionMeta> {
  const { context, controllerMessenger } = EngineHolder;
  const batchId = createBatchId();
  const networkClientId = context.NetworkController.findNetworkClientIdByChainId(chainId);
  return new Promise((resolve, reject) => {
    const stop = () => controllerMessenger.unsubscribe('TransactionController:unapprovedTransactionAdded', onAdded);
    const onAdded = (transaction: TransactionMeta) => {
      if (transaction.batchId !== batchId) return;
      stop();
      resolve(transaction);
    };
    // Subscribed before the batch is added, so the event cannot come too early to be heard.
    controllerMessenger.subscribe('TransactionController:unapprovedTransactionAdded', onAdded);
    addTransactionBatch({
      from,
      networkClientId,
      transactions,
      batchId,
      origin: ORIGIN_NEMBRA,
      isInternal: true,
      requireApproval: true,
    }).catch((error) => {
      // If adding fails, the event may never come, and the listener would otherwise stay
      // subscribed.
      stop();
      reject(error);
    });
  });
}
