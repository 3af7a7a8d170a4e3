/** Sends signed transactions through a private relay, and follows them. */

export { isRelayRefusal } from './SmartTransactionsApi';
export {
  getDefaultSmartTransactionsControllerState,
  SmartTransactionsController,
  type SmartTransactionsControllerOptions,
} from './SmartTransactionsController';
export {
  ClientId,
  type SmartTransaction,
  type SmartTransactionEvent,
  type SmartTransactionFee,
  type SmartTransactionFees,
  SmartTransactionStatuses,
  type SmartTransactionsControllerActions,
  type SmartTransactionsControllerEvents,
  type SmartTransactionsControllerMessenger,
  type SmartTransactionsControllerMethods,
  type SmartTransactionsControllerState,
  type SmartTransactionUpdate,
  type SubmitSignedTransactionsRequest,
  type TradeTransaction,
} from './types';
