import { wait } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { zeroAddress } from 'viem';
import { SWAP_TRANSACTION_TYPES } from './constants';
import type { TransactionControllerMessenger } from './messenger';
import { type AddTransactionOptions, type TransactionMeta, TransactionStatus, TransactionType } from './types';
import { projectLogger } from './utils/log';
import { getBalance } from './utils/network';

export const UPDATE_POST_TX_BALANCE_ATTEMPTS = 6;
export const UPDATE_POST_TX_BALANCE_TIMEOUT = 5_000;

type SwapsData = NonNullable<AddTransactionOptions['swaps']>;

export type SwapsOptions = {
  isSwapsDisabled: boolean;
  cancelTransaction: (transactionId: string) => void;
  messenger: TransactionControllerMessenger;
};

/** Returns the record with the details of its swap, and publishes the swap's event. */
export function updateSwapsTransaction(
  transactionMeta: TransactionMeta,
  transactionType: TransactionType,
  swaps: SwapsData,
  { isSwapsDisabled, cancelTransaction, messenger }: SwapsOptions,
): TransactionMeta {
  if (isSwapsDisabled || !SWAP_TRANSACTION_TYPES.includes(transactionType)) return transactionMeta;
  if (transactionType === TransactionType.swap && swaps.hasApproveTx === false && transactionMeta.simulationFails) {
    cancelTransaction(transactionMeta.id);
    throw new Error('Simulation failed');
  }
  if (!swaps.meta) return transactionMeta;
  switch (transactionType) {
    case TransactionType.swapApproval: {
      const updated = updateSwapApprovalTransaction(transactionMeta, swaps.meta);
      messenger.publish('TransactionController:transactionNewSwapApproval', { transactionMeta: updated });
      return updated;
    }
    case TransactionType.swapAndSend: {
      const updated = updateSwapAndSendTransaction(transactionMeta, swaps.meta);
      messenger.publish('TransactionController:transactionNewSwapAndSend', { transactionMeta: updated });
      return updated;
    }
    default: {
      const updated = updateSwapTransaction(transactionMeta, swaps.meta);
      messenger.publish('TransactionController:transactionNewSwap', { transactionMeta: updated });
      return updated;
    }
  }
}

export function updateSwapTransaction(transactionMeta: TransactionMeta, fields: Partial<TransactionMeta>) {
  validateIfTransactionUnapproved(transactionMeta, 'updateSwapTransaction');
  return withFields(transactionMeta, fields, [
    'sourceTokenSymbol',
    'destinationTokenSymbol',
    'type',
    'destinationTokenDecimals',
    'destinationTokenAddress',
    'swapMetaData',
    'swapTokenValue',
    'estimatedBaseFee',
    'approvalTxId',
  ]);
}

export function updateSwapAndSendTransaction(transactionMeta: TransactionMeta, fields: Partial<TransactionMeta>) {
  validateIfTransactionUnapproved(transactionMeta, 'updateSwapAndSendTransaction');
  return withFields(transactionMeta, fields, [
    'approvalTxId',
    'destinationTokenAddress',
    'destinationTokenAmount',
    'destinationTokenDecimals',
    'destinationTokenSymbol',
    'estimatedBaseFee',
    'sourceTokenAddress',
    'sourceTokenAmount',
    'sourceTokenDecimals',
    'sourceTokenSymbol',
    'swapAndSendRecipient',
    'swapMetaData',
    'swapTokenValue',
    'type',
  ]);
}

export function updateSwapApprovalTransaction(transactionMeta: TransactionMeta, fields: Partial<TransactionMeta>) {
  validateIfTransactionUnapproved(transactionMeta, 'updateSwapApprovalTransaction');
  return withFields(transactionMeta, fields, ['type', 'sourceTokenSymbol']);
}

function withFields(
  transactionMeta: TransactionMeta,
  fields: Partial<TransactionMeta>,
  names: (keyof TransactionMeta)[],
): TransactionMeta {
  const given = names.filter((name) => fields[name]).map((name) => [name, fields[name]]);
  const { swapMetaData, ...others } = Object.fromEntries(given) as Partial<TransactionMeta>;
  return {
    ...transactionMeta,
    ...others,
    ...(swapMetaData && { swapMetaData: { ...transactionMeta.swapMetaData, ...swapMetaData } }),
  };
}

export function validateIfTransactionUnapproved({ status }: TransactionMeta, operation: string): void {
  if (status === TransactionStatus.unapproved) return;
  throw new Error(`TransactionController: ${operation} needs an unapproved transaction, and this one is ${status}`);
}

/** In swaps, the zero address stands for the network's own coin. */
const isNativeSwapsToken = (address: string | undefined) => address === zeroAddress;

/**
 * Reads the sender's balance after a swap and stores it on the record. After a swap into the network's own coin it
 * waits until the balance has changed. Returns undefined when the record was removed meanwhile.
 */
export async function updatePostTransactionBalance(
  { id, preTxBalance, destinationTokenAddress, txParams }: TransactionMeta,
  {
    messenger,
    networkClientId,
    getTransaction,
    updatePostTxBalance,
  }: {
    messenger: TransactionControllerMessenger;
    networkClientId: string;
    getTransaction: (transactionId: string) => TransactionMeta | undefined;
    updatePostTxBalance: (transactionId: string, postTxBalance: Hex) => TransactionMeta;
  },
): Promise<{ updatedTransactionMeta: TransactionMeta; approvalTransactionMeta?: TransactionMeta } | undefined> {
  projectLogger('Updating post transaction balance', id);
  const isDefaultTokenAddress = isNativeSwapsToken(destinationTokenAddress);
  let postTxBalance: Hex | undefined;
  for (let attempt = 0; attempt < UPDATE_POST_TX_BALANCE_ATTEMPTS; attempt += 1) {
    projectLogger('Querying balance', attempt);
    postTxBalance = await getBalance({ messenger, networkClientId, address: txParams.from });
    if (!isDefaultTokenAddress || preTxBalance !== postTxBalance) {
      projectLogger('Finishing post balance update', { isDefaultTokenAddress, preTxBalance, postTxBalance });
      break;
    }
    projectLogger('Waiting for balance to update', UPDATE_POST_TX_BALANCE_TIMEOUT);
    await wait(UPDATE_POST_TX_BALANCE_TIMEOUT);
  }

  if (!postTxBalance || !getTransaction(id)) return undefined;
  const updatedTransactionMeta = updatePostTxBalance(id, postTxBalance);
  projectLogger('Completed post balance update', postTxBalance);
  const { approvalTxId } = updatedTransactionMeta;
  return { updatedTransactionMeta, approvalTransactionMeta: approvalTxId ? getTransaction(approvalTxId) : undefined };
}
