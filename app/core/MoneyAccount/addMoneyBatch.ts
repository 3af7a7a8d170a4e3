import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type BatchCall, createBatchId, type TransactionMeta } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { addTransactionBatch } from '~/util/transaction-controller';

type MoneyBatch = { from: Hex; chainId: Hex; transactions: BatchCall[] };

/** Puts calls of the money account before the user. Resolves as soon as they are there, not when they are sent. */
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
      stop();
      reject(error);
    });
  });
}
