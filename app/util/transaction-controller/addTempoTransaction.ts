import type { Hex } from '@nembra/primitives';
import type { AddTransactionResult, TransactionParams } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { accountSupports7702 } from './accountSupports7702';
import {
  type AddOptions,
  getTempoEvmTransactionOptions,
  getTempoTransactionBatchArgs,
  isTempoTransactionType,
  type TempoTransactionParams,
} from './tempo';

/**
 * Adds a transaction on a Tempo network. A transaction of Tempo's own type is added as a batch, and is published when
 * this resolves.
 */
export async function addTempoTransaction({
  transaction,
  options,
  chainId,
}: {
  transaction: TransactionParams | TempoTransactionParams;
  options: AddOptions;
  chainId: Hex;
}): Promise<AddTransactionResult> {
  const { KeyringController, TransactionController } = EngineHolder.context;
  const isUpgradable = await accountSupports7702(transaction.from, KeyringController);
  if (!isTempoTransactionType(transaction)) {
    if (!transaction.to) {
      AppLogger.log('addTransactionOnTempo: Smart-Contract deployment tx detected. Fallback to classic tx.');
      return TransactionController.addTransaction(transaction, options);
    }
    if (isUpgradable) {
      return TransactionController.addTransaction(transaction, getTempoEvmTransactionOptions(options, chainId));
    }
    AppLogger.log(
      'addTransactionOnTempo: Tempo chain but wallet does not support 7702. Falling back to legacy transactions',
    );
    return TransactionController.addTransaction(transaction, options);
  }

  if (!isUpgradable) throw new Error('Wallet not supported for Tempo Transactions.');
  const { batchId } = await TransactionController.addTransactionBatch(
    getTempoTransactionBatchArgs(transaction, options, chainId),
  );
  const [transactionMeta] = TransactionController.getTransactions({ searchCriteria: { batchId } });
  if (!transactionMeta?.hash) {
    const lack = transactionMeta
      ? 'transaction found in transactionController does not have a hash.'
      : 'no matching transaction found in transactionController.';
    AppLogger.log(`Batch submitted with id ${batchId} but ${lack}`);
    throw new Error('Tempo Transaction: Unable to determine if transaction was successful.');
  }
  return { transactionMeta, result: Promise.resolve(transactionMeta.hash) };
}
