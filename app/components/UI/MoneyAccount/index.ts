export type { MoneyDepositOptions, MoneyWithdrawalOptions, PreferredPaymentToken } from './flows';
export { useMoneyAccountDeposit, useMoneyAccountWithdrawal } from './useMoneyAccountDeposit';
export { useMoneyAccountInfo } from './useMoneyAccountInfo';
