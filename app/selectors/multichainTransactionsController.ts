import type { MultichainTransactionsControllerState } from '@nembra/multichain-transactions-controller';
import type { RootState } from '~/store/types';

const NONE: MultichainTransactionsControllerState['nonEvmTransactions'] = Object.freeze({});

/** Transactions by account id, then by chain id. */
export const selectNonEvmTransactions = (state: RootState) =>
  state.engine.backgroundState.MultichainTransactionsController?.nonEvmTransactions ?? NONE;
