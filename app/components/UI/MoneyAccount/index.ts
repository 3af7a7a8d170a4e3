export { linkMoneyAccountCard, type MoneyAccountCardLink, unlinkMoneyAccountCard } from './card/moneyAccountCard';
export type { MoneyDepositOptions, MoneyWithdrawalOptions, PreferredPaymentToken } from './flows';
export { MoneyTransactionMonitor } from './monitor/MoneyTransactionMonitor';
export { payFromMoneyAccount } from './payFromMoneyAccount';
export { createMoneyAccountDepositView, moneyAccountWithdrawView } from './payViews';
export { useMoneyAccountDeposit, useMoneyAccountWithdrawal } from './useMoneyAccountDeposit';
export { useMoneyAccountInfo } from './useMoneyAccountInfo';
export { useMoneySlice } from './useMoneySlice';
