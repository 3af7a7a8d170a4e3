export {
  clearMoneyAccountDepositIntent,
  getMoneyAccountDepositIntent,
  isMoneyAccountDepositPrefillEnabled,
  type MoneyAccountDepositIntent,
  setMoneyAccountDepositIntent,
} from './depositPrefill';
export {
  DUST_THRESHOLD,
  MONEY_DEFAULT_FIAT_CURRENCY,
  moneyFormatBalance,
  moneyFormatFiat,
  moneyFormatUsd,
  moneyRoundBalance,
  moneySafeTokenFiatCurrency,
} from './format';
export { isMoneyAccountEnabled, MONEY_ENABLE_MONEY_ACCOUNT_FLAG_NAME } from './isMoneyAccountEnabled';
export { isMoneyAccountEntry } from './isMoneyAccountEntry';
export {
  ensureMonadKusdListed,
  formatNoFeeTokenBullets,
  MONEY_NO_FEE_TOKENS_FALLBACK,
  type NoFeeTokens,
} from './noFeeTokens';
export { MoneyAccountApiDataServiceQueryKeys, MoneyAccountBalanceServiceQueryKeys } from './queryKeys';
export { readWithdrawnPayment } from './readWithdrawnPayment';
export {
  isKusdOnMoneyAccountChain,
  isMoneyDepositTx,
  isMoneyWithdrawTx,
  isPerpsPredictMoneyDeposit,
  isPerpsPredictMoneyWithdraw,
  nestedTxWithType,
  perpsPredictServiceFamily,
} from './transactions';
