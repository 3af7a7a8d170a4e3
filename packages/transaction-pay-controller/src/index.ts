/** Pays for a transaction with another token, from another chain or with money. */

// A new way to pay is an entry in `strategies/table.ts`.

export {
  ARBITRUM_USDC,
  ARBITRUM_USDC_ADDRESS,
  CHAIN_ID_ARBITRUM,
  CHAIN_ID_HYPERCORE,
  CHAIN_ID_MAINNET,
  CHAIN_ID_MONAD,
  CHAIN_ID_POLYGON,
  HYPERCORE_USDC_ADDRESS,
  isTransactionPayStrategy,
  listStablecoins,
  NATIVE_TOKEN_ADDRESS,
  PAY_TOKEN_REQUIRED_TRANSACTION_TYPES,
  PaymentOverride,
  PERPS_CURRENCY,
  PERPS_DEPOSIT_TYPES,
  PERPS_MINIMUM_DEPOSIT,
  POLYGON_PUSD,
  POLYGON_PUSD_ADDRESS,
  POLYGON_USDCE,
  POLYGON_USDCE_ADDRESS,
  POST_QUOTE_TRANSACTION_TYPES,
  PREDICT_CURRENCY,
  PREDICT_MINIMUM_DEPOSIT,
  QUOTE_REQUIRED_TRANSACTION_TYPES,
  TransactionPayStrategy,
} from './constants';
export { PayError, type PayErrorCode, PaymentRefundedError } from './payments/errors';
export { buildNoOpQuote, getFiatValueFromUsd, isNoOpQuote, sumAmounts } from './quotes/values';
export { getNembraPayFiatChainTarget, normalizeNembraPayPaymentMethod } from './strategies/fiat/analytics';
export type { FiatQuote } from './strategies/fiat/fees';
export { getDefaultTransactionPayControllerState, TransactionPayController } from './TransactionPayController';
export type * from './types';
export { isSamePayment } from './utils/isSamePayment';
export { takesAnyAmount } from './utils/paidCalls';
export { isNativeToken } from './utils/tokens';
/** Whether a transaction, or a call of its batch, has one of the types. */
export { hasPayType } from './utils/transactions';
