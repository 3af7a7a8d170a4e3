export {
  isKusdOnMoneyAccountChain,
  isMoneyDepositTx,
  isMoneyWithdrawTx,
  isPerpsPredictMoneyDeposit,
  isPerpsPredictMoneyWithdraw,
  nestedTxWithType,
  perpsPredictServiceFamily,
} from './transactions';
