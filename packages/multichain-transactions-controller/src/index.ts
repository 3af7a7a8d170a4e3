export {
  getDefaultMultichainTransactionsControllerState,
  MultichainTransactionsController,
} from './MultichainTransactionsController';
export type {
  MultichainTransactionsControllerActions,
  MultichainTransactionsControllerEvents,
  MultichainTransactionsControllerMessenger,
  MultichainTransactionsControllerState,
  TransactionStateEntry,
} from './types';
