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
