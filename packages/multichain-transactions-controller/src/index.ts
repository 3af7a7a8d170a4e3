/** Keeps the recent transactions of accounts on Bitcoin, Solana, Tron and Stellar. */

export {
  getDefaultMultichainTransactionsControllerState,
  MultichainTransactionsController,
} from './MultichainTransactionsController';
export type {
  KnownHistory,
  MultichainTransactionsControllerActions,
  MultichainTransactionsControllerEvents,
  MultichainTransactionsControllerMessenger,
  MultichainTransactionsControllerState,
  TransactionStateEntry,
} from './types';
