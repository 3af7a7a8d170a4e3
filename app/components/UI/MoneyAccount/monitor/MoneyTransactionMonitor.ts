import { useMoneyFirstTimeDepositTracker } from './useMoneyFirstTimeDepositTracker';
import { useMoneyTransactionStatus } from './useMoneyTransactionStatus';
import { useRefreshMoneyBalanceOnTxConfirm } from './useRefreshMoneyBalanceOnTxConfirm';

/** Watches the money account's transactions, whichever screen is open. */
export function MoneyTransactionMonitor(): null {
  useMoneyTransactionStatus();
  useRefreshMoneyBalanceOnTxConfirm();
  useMoneyFirstTimeDepositTracker();
  return null;
}
