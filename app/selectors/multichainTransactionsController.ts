import type { MultichainTransactionsControllerState } from '@nembra/multichain-transactions-controller';
import type { RootState } from '~/store/types';

const NONE: MultichainTransactionsControllerState['nonEvmTransactions'] = Object.freeze({});

/** By account, then by chain. */
export const selectNonEvmTransactions = (state: RootState) =>
  state.engine.backgroundState.MultichainTransactionsController?.nonEvmTransactions ?? NONE;
