import type { MultichainTransactionsControllerState } from '@nembra/multichain-transactions-controller';
import type { RootState } from '~/store/types';

const NONE: MultichainTransactionsControllerState['nonEvmTransactions'] = Object.freeze({});
const NONE_KNOWN: MultichainTransactionsControllerState['knownHistories'] = Object.freeze({});

/** Transactions by account id, then by chain id. */
export const selectNonEvmTransactions = (state: RootState) =>
  state.engine.backgroundState.MultichainTransactionsController?.nonEvmTransactions ?? NONE;

/** How far each account's history is known without a gap, by account id. */
export const selectKnownHistories = (state: RootState) =>
  state.engine.backgroundState.MultichainTransactionsController?.knownHistories ?? NONE_KNOWN;
