import { useMoneyFirstTimeDepositTracker } from './useMoneyFirstTimeDepositTracker';
import { useMoneyTransactionStatus } from './useMoneyTransactionStatus';
import { useRefreshMoneyBalanceOnTxConfirm } from './useRefreshMoneyBalanceOnTxConfirm';

/** Follows the payments of the money account whatever screen is open. */
export function MoneyTransactionMonitor(): null {
  useMoneyTransactionStatus();
  useRefreshMoneyBalanceOnTxConfirm();
  useMoneyFirstTimeDepositTracker();
  return null;
}
