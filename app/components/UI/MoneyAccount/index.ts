export type { MoneyDepositOptions, MoneyWithdrawalOptions, PreferredPaymentToken } from './flows';
export { moneyAccountDepositView, moneyAccountWithdrawView } from './payViews';
export { useMoneyAccountDeposit, useMoneyAccountWithdrawal } from './useMoneyAccountDeposit';
export { useMoneyAccountInfo } from './useMoneyAccountInfo';
