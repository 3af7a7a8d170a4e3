/** Fetches, checks and prices the quotes for swaps and bridges. */

export {
  type AssetPrices,
  DEFAULT_TOKEN_ADDRESS,
  type FetchedQuotes,
  fetchAssetPrices,
  fetchAssetPricesForCurrency,
  fetchBatchSellTrades,
  fetchBridgeQuotes,
  fetchBridgeTokens,
  fetchTokens,
  formatAddressToCaipReference,
  formatBatchSellTradesRequest,
  formatQueryParams,
  formatQuoteRequest,
  getClientHeaders,
} from './api/client';
export { getEthUsdtResetData, isEthUsdt } from './api/usdt';
export { appendFeesToQuotes, type GetLayer1GasFee, getTradeText } from './appendFeesToQuotes';
export { BridgeController, type BridgeControllerOptions, DEFAULT_BRIDGE_CONTROLLER_STATE } from './BridgeController';
export { type BridgeToken, SecurityDataType } from './BridgeToken';
export { calcLatestSrcBalance, fetchAllowance, fetchTokenBalance, hasSufficientBalance } from './balances';
export { isBitcoinChainId, isCrossChain, isSolanaChainId, isStellarChainId, isTronChainId } from './chains';
export { BatchSellMetricsEventName, BRIDGE_QX_FEE_RATE, TraceName, UnifiedSwapBridgeEventName } from './constants';
export {
  AbortReason,
  ActionTypes,
  BaseQuoteStatusUpdateErrorTypes,
  BatchSellTransactionType,
  FeatureId,
  FeeType,
  IntentOrderStatus,
  QuoteStatusBackendValues,
  QuoteStatusUpdateBackendOnChainMismatchTypes,
  QuoteStreamCompleteReason,
  RequestStatus,
  SortOrder,
  StatusTypes,
  TokenFeatureType,
} from './enums';
export {
  type BridgeFeatureFlags,
  type ChainRankingEntry,
  DEFAULT_CHAIN_RANKING,
  DEFAULT_FEATURE_FLAG_CONFIG,
  formatFeatureFlags,
  getBridgeFeatureFlags,
  processFeatureFlags,
  validateFeatureFlagsResponse,
} from './featureFlags';
export {
  applyHardwareEvent,
  buildStartPayload,
  buildSteps,
  Flow,
  findStepIndexByKind,
  type HardwareWalletsSwapsEvent,
  HardwareWalletsSwapsEventType,
  type HardwareWalletsSwapsState,
  type HardwareWalletsSwapsStep,
  HardwareWalletsSwapsStepKind,
  HardwareWalletsSwapsStepStatus,
  isOpenStep,
  listTradeSteps,
  reconcileStuckProgress,
  type TradeToSign,
} from './hardwareSteps';
export {
  formatProviderLabel,
  getAccountHardwareType,
  getRequestParams,
  getSwapType,
  isCustomSlippage,
  MetricsActionType,
  MetricsSwapType,
} from './metrics';
export {
  computeFeeRequest,
  DEFAULT_RENT_EXEMPTION_IN_LAMPORTS,
  getMinimumBalanceForRentExemptionInLamports,
  getMinimumBalanceForRentExemptionRequest,
} from './moxels';
export {
  assetIdsMatch,
  calcAtomicTokenAmount,
  calcNormalizedTokenAmount,
  formatEtaInMinutes,
  getAssetIdsForToken,
  sumAmounts,
  toExchangeRates,
} from './quotes/amounts';
export {
  checkAgainstRequest,
  checkBatchSellTransactions,
  checkQuoteTransactions,
  checkRelayerFee,
  getSentAmountInMinimalUnit,
  isEvmTransactionData,
  QuoteMismatchError,
} from './quotes/checkQuote';
export { BRIDGE_DEFAULT_SLIPPAGE, getDefaultSlippagePercentage, sortQuotes } from './quotes/defaults';
export {
  calcAdjustedReturn,
  calcBatchFees,
  calcCost,
  calcEstimatedAndMaxTotalGasFee,
  calcIncludedTxFees,
  calcNonEvmTotalNetworkFee,
  calcPriceImpact,
  calcRelayerFee,
  calcSentAmount,
  calcSlippagePercentage,
  calcTotalEstimatedNetworkFee,
  calcTotalGasFee,
} from './quotes/fees';
export {
  calcQuoteMetadata,
  mergeQuoteMetadata,
  toNormalizedAmounts,
  toQuoteMetadataV1,
  toQuoteMetadataV2,
} from './quotes/metadata';
export { selectExchangeRateByAssetId } from './quotes/rates';
export type {
  AssetExchangeRate,
  BridgeQuote,
  FiatValues,
  QuoteMetadata,
  QuoteResponse,
  RateState,
  TokenAmountValues,
  ValuedAmount,
} from './quotes/types';
export type {
  BatchSellTradesRequest,
  OrderStatusQuery,
  QuoteQuery,
  QuoteStatusUpdateRequest,
  SubmitOrderRequest,
  TxStatusQuery,
} from './requests';
export {
  type AmountsAndAsset,
  AmountsAndAssetSchema,
  type BatchSellTradesResponse,
  BatchSellTradesResponseSchema,
  type BridgeAsset,
  BridgeAssetSchema,
  type EvmTransactionData,
  type FeeData,
  FloatStringSchema,
  GaslessPropertiesSchema,
  INTENT_ORDER_TYPES,
  type Intent,
  IntentOrderSchema,
  type IntentOrderStatusResponse,
  IntentOrderStatusSchema,
  IntentSchema,
  PositiveNumberStringSchema,
  type Quote,
  QuoteResponseSchemaV1,
  type QuoteResponseV1,
  QuoteSchema,
  type QuoteStatusGetResponse,
  QuoteStatusGetResponseSchema,
  type QuoteStatusUpdateResponse,
  QuoteStatusUpdateResponseSchema,
  type QuoteStreamComplete,
  QuoteStreamCompleteSchema,
  QuoteStreamEvent,
  RefuelDataSchema,
  SimulatedGasFeeLimitsSchema,
  type StatusResponse,
  StatusResponseSchema,
  StepSchema,
  StepSchemaV2,
  StrictHexStruct,
  type TokenFeature,
  TokenFeatureSchema,
  TruthyDigitStringSchema,
} from './schemas';
export {
  type BridgeAppState,
  type BridgeQuotes,
  selectBridgeFeatureFlags,
  selectBridgeQuotes,
  selectMinimumBalanceForRentExemptionInSOL,
} from './selectors';
export type {
  BridgeControllerActions,
  BridgeControllerEvents,
  BridgeControllerMessenger,
  BridgeControllerMethods,
  BridgeControllerState,
  BridgeQuoteRequest,
  DraftQuoteRequest,
  InputPrimaryDenomination,
  QuoteRequestContext,
} from './types';
export {
  formatStructErrors,
  isValidBatchSellQuoteRequest,
  isValidQuoteRequest,
  toValidationFailures,
  validateBatchSellTradesResponse,
  validateQuoteResponseV1,
  validateQuoteStreamComplete,
  validateTokenFeature,
} from './validation';
