import { isSameHex } from '@nembra/primitives';
import type { TransactionBatchMeta, TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { findLatestNembraPayToken } from '~/util/transactions';

const NO_TRANSACTIONS: TransactionMeta[] = [];
const NO_BATCHES: TransactionBatchMeta[] = [];

export const selectTransactions = (state: RootState) =>
  state.engine.backgroundState.TransactionController?.transactions ?? NO_TRANSACTIONS;

const selectTransactionBatches = (state: RootState) =>
  state.engine.backgroundState.TransactionController?.transactionBatches ?? NO_BATCHES;

export const selectTransactionMetadataById = (state: RootState, transactionId: string | undefined) =>
  selectTransactions(state).find(({ id }) => id === transactionId);

/** Whether the wallet has ever made a transaction of one of these types. */
export const selectHasMoved = (state: RootState, types: readonly TransactionType[]): boolean =>
  selectTransactions(state).some(({ type }) => type !== undefined && types.includes(type));

export const selectTransactionBatchMetadataById = (state: RootState, batchId: string | undefined) =>
  selectTransactionBatches(state).find(({ id }) => id === batchId);

/** A batch that has stopped half way, of which the user has not read yet. */
export const selectStoppedBatch = (state: RootState) =>
  selectTransactionBatches(state).find(({ hasStopped }) => hasStopped);

/** How many calls of a batch were sent and not cancelled. A call that was sped up has two transactions. */
export const selectSentStepCount = (state: RootState, id: string): number => {
  const sent = selectTransactions(state).filter(
    ({ batchId, status, submittedTime }) => batchId === id && submittedTime && status !== 'dropped',
  );
  return new Set(sent.map(({ batchStep }) => batchStep?.step)).size;
};

/** The call of a batch that waits for its signature. */
export const selectStepToSign = (state: RootState) =>
  selectTransactions(state).find(({ batchStep, status }) => batchStep && status === 'approved');

export const selectTransactionMetadataByHash = (state: RootState, hash: string | undefined) =>
  selectTransactions(state).find((transaction) => isSameHex(transaction.hash, hash));

/** All transactions, except those that were replaced by a speed-up or a cancellation. */
export const selectNonReplacedTransactions = createSelector([selectTransactions], (transactions) =>
  transactions.filter(({ replacedBy, replacedById }) => !replacedBy && !replacedById),
);

/** The quote data of swaps, by transaction id. */
export const selectSwapsTransactions = createSelector([selectTransactions], (transactions) =>
  Object.fromEntries(transactions.flatMap(({ id, swapMetaData }) => (swapMetaData ? [[id, swapMetaData]] : []))),
);

/** The token that the user last paid with for a transaction of this type, ignoring the current transaction. */
export const selectLastUsedPaymentMethod = createSelector(
  [
    selectTransactions,
    (_state: RootState, type: TransactionType | undefined) => type,
    (_state: RootState, _type: TransactionType | undefined, transactionId?: string) => transactionId,
  ],
  findLatestNembraPayToken,
);
