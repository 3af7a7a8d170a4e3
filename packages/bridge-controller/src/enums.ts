// These values are stored on phones and sent to the back end: add new ones, but never change one.

/** The feature that requested a quote. */
export const FeatureId = {
  UNIFIED_SWAP_BRIDGE: 'unified_swap_bridge',
  BATCH_SELL: 'batch_sell',
  QUICK_BUY_FOLLOW_TRADING: 'quick_buy_follow_trading',
  QUICK_BUY_TOKEN_DETAILS: 'quick_buy_token_details',
  QUICK_BUY_EXPLORE: 'quick_buy_explore',
  PERPS: 'perps',
  UNKNOWN: 'unknown',
} as const;
export type FeatureId = (typeof FeatureId)[keyof typeof FeatureId];

/** Why a request was aborted. None of these is a failure. */
export const AbortReason = {
  ResetState: 'Reset controller state',
  NewQuoteRequest: 'New quote request',
  QuoteRequestUpdated: 'Quote request updated',
  TransactionSubmitted: 'Transaction submitted',
  GaslessTxBatchFetched: 'Gasless transaction batch fetched',
} as const;
export type AbortReason = (typeof AbortReason)[keyof typeof AbortReason];

export const RequestStatus = { LOADING: 'loading', FETCHED: 'fetched', ERROR: 'error' } as const;
export type RequestStatus = (typeof RequestStatus)[keyof typeof RequestStatus];

export const SortOrder = { COST_ASC: 'cost_ascending', ETA_ASC: 'time_ascending' } as const;
export type SortOrder = (typeof SortOrder)[keyof typeof SortOrder];

export const ActionTypes = { BRIDGE: 'bridge', SWAP: 'swap', REFUEL: 'refuel' } as const;
export type ActionTypes = (typeof ActionTypes)[keyof typeof ActionTypes];

/** The kinds of fees in a quote's `feeData`. */
export const FeeType = { NEMBRA: 'nembrabridge', TX_FEE: 'txFee', NETWORK: 'network', RELAYER: 'relayer' } as const;
export type FeeType = (typeof FeeType)[keyof typeof FeeType];

/** The status of a trade. */
export const StatusTypes = {
  PENDING: 'PENDING',
  SUBMITTED: 'SUBMITTED',
  COMPLETE: 'COMPLETE',
  FAILED: 'FAILED',
} as const;
export type StatusTypes = (typeof StatusTypes)[keyof typeof StatusTypes];

export const TokenFeatureType = {
  MALICIOUS: 'Malicious',
  WARNING: 'Warning',
  INFO: 'Info',
  BENIGN: 'Benign',
} as const;
export type TokenFeatureType = (typeof TokenFeatureType)[keyof typeof TokenFeatureType];

/** Why a stream of quotes ended. */
export const QuoteStreamCompleteReason = {
  RETRY: 'RETRY',
  AMOUNT_TOO_HIGH: 'AMOUNT_TOO_HIGH',
  AMOUNT_TOO_LOW: 'AMOUNT_TOO_LOW',
  SLIPPAGE_TOO_HIGH: 'SLIPPAGE_TOO_HIGH',
  SLIPPAGE_TOO_LOW: 'SLIPPAGE_TOO_LOW',
  TOKEN_NOT_SUPPORTED: 'TOKEN_NOT_SUPPORTED',
  RWA_GEO_RESTRICTED: 'RWA_GEO_RESTRICTED',
  RWA_NATIVE_TOKEN_UNSUPPORTED: 'RWA_NATIVE_TOKEN_UNSUPPORTED',
  RWA_MARKET_UNAVAILABLE: 'RWA_MARKET_UNAVAILABLE',
} as const;
export type QuoteStreamCompleteReason = (typeof QuoteStreamCompleteReason)[keyof typeof QuoteStreamCompleteReason];

export const BatchSellTransactionType = { TRADE: 'trade', APPROVAL: 'approval', TRANSFER: 'transfer' } as const;
export type BatchSellTransactionType = (typeof BatchSellTransactionType)[keyof typeof BatchSellTransactionType];

/** The status of an order that the user has signed. */
export const IntentOrderStatus = {
  OPEN: 'OPEN',
  FILLED: 'FILLED',
  EXPIRED: 'EXPIRED',
  CANCELLED: 'CANCELLED',
} as const;
export type IntentOrderStatus = (typeof IntentOrderStatus)[keyof typeof IntentOrderStatus];

/** The back end's status of a submitted quote. */
export const QuoteStatusBackendValues = {
  SUBMITTED: 'SUBMITTED',
  FINALISED_SUCCESS: 'FINALISED_SUCCESS',
  FINALISED_FAILED: 'FINALISED_FAILED',
} as const;
export type QuoteStatusBackendValues = (typeof QuoteStatusBackendValues)[keyof typeof QuoteStatusBackendValues];

/** How the chain contradicts the reported status. */
export const QuoteStatusUpdateBackendOnChainMismatchTypes = {
  TRANSACTION_NOT_FOUND: 'TRANSACTION_NOT_FOUND',
  TRANSACTION_STATUS_MISMATCH: 'TRANSACTION_STATUS_MISMATCH',
} as const;
export type QuoteStatusUpdateBackendOnChainMismatchTypes =
  (typeof QuoteStatusUpdateBackendOnChainMismatchTypes)[keyof typeof QuoteStatusUpdateBackendOnChainMismatchTypes];

export const BaseQuoteStatusUpdateErrorTypes = {
  INVALID_REQUEST: 'INVALID_REQUEST',
  INVALID_TRANSITION: 'INVALID_TRANSITION',
  QUOTE_NOT_FOUND: 'QUOTE_NOT_FOUND',
  INTERNAL_ERROR: 'INTERNAL_ERROR',
} as const;
export type BaseQuoteStatusUpdateErrorTypes =
  (typeof BaseQuoteStatusUpdateErrorTypes)[keyof typeof BaseQuoteStatusUpdateErrorTypes];
