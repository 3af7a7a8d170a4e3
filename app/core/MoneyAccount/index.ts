export { addMoneyBatch } from './addMoneyBatch';
export {
  getMoneyAccountDepositAssetId,
  getMoneyAccountDepositTransactionsData,
  getMoneyAccountWithdrawTransactionsData,
  type MoneyAmountUpdate,
  type MoneyCallParams,
  updateMoneyAccountDepositTokenAmount,
  updateMoneyAccountWithdrawTokenAmount,
} from './batches';
export {
  invalidateMoneyAccountBalanceCaches,
  refetchMoneyAccount,
  refreshMoneyAccountBalance,
} from './invalidateMoneyAccountBalanceCaches';
export {
  getMoneyAccountCalls,
  handleUnapprovedTransactionAddedForMoneyAccount,
  readMoneyDeposit,
} from './payments';
export {
  findMoneyAccountMaximum,
  handleTransactionApprovedForMoneyAccount,
  limitToSpendable,
  noteLeftPayments,
} from './spendable';
export { upgradeMoneyAccount } from './upgradeMoneyAccount';
export { tellerAbi } from './vaultAbi';
