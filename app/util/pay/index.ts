export {
  describePayFailure,
  getPayFailure,
  getUnusedPurchase,
  type PayFailure,
} from './getPayFailure';
export {
  isMatchingPayToken,
  isSubsidizedRoute,
  isSubsidizedSource,
  isText,
  isTokenBlocked,
  isTokenOf,
  type PayTokenReference,
  readTokensByChain,
  type SubsidizedRoutes,
  type TokensByChain,
} from './tokens';
export {
  getPayTransactionType,
  getPostQuoteTransactionType,
  getTransactionType,
  isTransactionPayWithdraw,
  QX_PAY_TRANSACTION_TYPES,
  resolveTransactionType,
} from './transactionTypes';
