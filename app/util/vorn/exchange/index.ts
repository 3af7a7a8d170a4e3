export {
  buildVornBuyTransaction,
  buildVornExchangeApproval,
  type VornExchangeTransaction,
} from './buildExchangeTransactions';
export { decodeAddress, decodeBool, decodeUint } from './decodeResults';
export { VornExchangeError, type VornExchangeErrorCode } from './errors';
export {
  readVornExchangeAllowance,
  readVornExchangeQuote,
  VORN_EXCHANGE_QUOTE_LIFE_MS,
  type VornExchangeQuote,
} from './readExchange';
export { runQuoteReads } from './runQuoteReads';
