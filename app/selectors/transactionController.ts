import type { TransactionBatchMeta, TransactionMeta } from '@nembra/transaction-controller';
import type { RootState } from '~/store/types';

const NO_TRANSACTIONS: TransactionMeta[] = [];
const NO_BATCHES: TransactionBatchMeta[] = [];

export const selectTransactions = (state: RootState) =>
  state.engine.backgroundState.TransactionController?.transactions ?? NO_TRANSACTIONS;

export const selectTransactionBatches = (state: RootState) =>
  state.engine.backgroundState.TransactionController?.transactionBatches ?? NO_BATCHES;

export const selectTransactionMetadataById = (state: RootState, transactionId: string | undefined) =>
  selectTransactions(state).find(({ id }) => id === transactionId);

export const selectTransactionBatchMetadataById = (state: RootState, batchId: string | undefined) =>
  selectTransactionBatches(state).find(({ id }) => id === batchId);
