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
export { invalidateMoneyAccountBalanceCaches, refreshMoneyAccountBalance } from './invalidateMoneyAccountBalanceCaches';
export {
  findMoneyAccountMaximum,
  getMoneyAccountCalls,
  handleUnapprovedTransactionAddedForMoneyAccount,
  readMoneyDeposit,
} from './payments';
export { upgradeMoneyAccount } from './upgradeMoneyAccount';
export { tellerAbi } from './vaultAbi';
