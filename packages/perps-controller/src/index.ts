/** Trades perpetual futures: markets, orders, positions and money in and out. */

export { AggregatedPerpsProvider, type AggregatedPerpsProviderOptions } from './aggregated/AggregatedPerpsProvider';
export { type ActiveProviders, SubscriptionMultiplexer } from './aggregated/SubscriptionMultiplexer';
export {
  CANDLE_PERIOD_MS,
  CandlePeriod,
  calculateCandleCount,
  DEFAULT_CANDLE_PERIOD,
  TimeDuration,
  WebSocketConnectionState,
} from './constants/connection';
export { PERPS_ERROR_CODES, type PerpsErrorCode } from './constants/errorCodes';
export {
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
  PerpsAnalyticsEvent,
  PerpsMeasurementName,
  PerpsTraceNames,
  PerpsTraceOperations,
} from './constants/eventNames';
export {
  ABSTRACTION_MODE_REFRESH_THROTTLE_MS,
  ARBITRUM_MAINNET_CHAIN_ID,
  ARBITRUM_TESTNET_CHAIN_ID,
  BUILDER_FEE_CONFIG,
  DECIMAL_PRECISION_CONFIG,
  DEPOSIT_CONSTANTS,
  HIP3_ASSET_ID_CONFIG,
  HIP3_FEE_CONFIG,
  HIP3_MARGIN_CONFIG,
  HYPERLIQUID_ASSET_CONFIGS,
  HYPERLIQUID_BRIDGE_CONTRACTS,
  HYPERLIQUID_EXPLORERS,
  HYPERLIQUID_MAINNET_CHAIN_ID,
  HYPERLIQUID_ORDER_LIMITS,
  HYPERLIQUID_TRANSPORT_CONFIG,
  HYPERLIQUID_TWAP_LIMITS,
  HYPERLIQUID_WITHDRAWAL_MINUTES,
  MAINNET_HIP3_CONFIG,
  PERPS_COLLATERAL_SYMBOL,
  TESTNET_HIP3_CONFIG,
  TRADING_DEFAULTS,
  USDC_ARBITRUM_MAINNET_ADDRESS,
  USDC_ARBITRUM_TESTNET_ADDRESS,
  USDC_DECIMALS,
  USDC_NAME,
  USDC_SYMBOL,
  WITHDRAWAL_CONSTANTS,
  ZERO_BALANCE,
} from './constants/hyperLiquidConfig';
export { DETAILED_ORDER_TYPES, isTPSLOrder } from './constants/orderTypes';
export {
  BASIS_POINTS_DIVISOR,
  CHASE_ORDER_CONFIG,
  DEFAULT_PERPS_MODE,
  DEFAULT_PRO_LAYOUT_PREFERENCES,
  FUNDING_RATE_CONFIG,
  MARKET_CATEGORIES,
  MARKET_SORTING_CONFIG,
  MAX_ORDER_MARGIN_BUFFER,
  MAX_SLIPPAGE_BOUNDS,
  MarketCategory,
  ORDER_SLIPPAGE_CONFIG,
  PERFORMANCE_CONFIG,
  PERPS_CONSTANTS,
  PERPS_DISK_CACHE_MARKETS,
  PERPS_DISK_CACHE_THROTTLE_MS,
  PERPS_DISK_CACHE_USER_DATA,
  PERPS_GTM_MODAL_DECLINE,
  PERPS_GTM_MODAL_ENGAGE,
  PERPS_GTM_WHATS_NEW_MODAL,
  PERPS_TRANSACTIONS_HISTORY_CONSTANTS,
  PerpsMode,
  type PerpsProLayoutPreferences,
  type PerpsSideFilter,
  type PerpsSortDirection,
  type PerpsSortField,
  PROVIDER_CONFIG,
  SCALE_ORDER_COUNT,
  STOP_LOSS_PROMPT_CONFIG,
  TERMINAL_API_CONFIG,
  TP_SL_CONFIG,
  VALIDATION_THRESHOLDS,
  WITHDRAWAL_PROGRESS_STAGES,
} from './constants/perpsConfig';
export { cloneUserDataSnapshot, type PerpsUserDataSnapshot } from './controller/DataPreload';
export {
  checkDepositAmount,
  ORDER_LIFETIME_MS,
  type PerpsDepositParams,
  type PerpsStartedDeposit,
} from './controller/Deposits';
export type { PerpsControllerActions, PerpsControllerEvents, PerpsControllerMessenger } from './controller/host';
export type { PerpsUserData } from './controller/PerpsCaches';
export { type PerpsAttribution, PerpsController, type PerpsControllerOptions } from './controller/PerpsController';
export {
  getDefaultPerpsControllerState,
  getPerpsNetwork,
  InitializationState,
  isInFlightOn,
  type PerpsControllerState,
  type PerpsDepositRequest,
  type PerpsDepositResult,
  type PerpsMarketCacheEntry,
  type PerpsMarketFilterPreferences,
  type PerpsMoneyRequestStatus,
  type PerpsPaymentToken,
  type PerpsTradeConfiguration,
  type PerpsUserCacheEntry,
  type PerpsWithdrawalRequest,
  selectIsFirstTimeUser,
  selectOrderBookGrouping,
} from './controller/state';
export { decodeUsdcTransfer, encodeUsdcTransfer } from './controller/usdcTransfer';
export {
  AggregatedOrderBookConnection,
  type AggregatedOrderBookConnectionOptions,
} from './hyperliquid/AggregatedOrderBookConnection';
export {
  addSpotBalanceToAccountState,
  aggregateAccountStates,
  calculateWeightedReturnOnEquity,
} from './hyperliquid/accountBalances';
export {
  HL_ABSTRACTION_WIRE,
  HL_UNIFIED_ACCOUNT_MODE,
  type HyperLiquidAbstractionMode,
  hyperLiquidModeFoldsSpot,
  shouldDeferUnifiedAccountSetup,
} from './hyperliquid/accountModes';
export {
  adaptAccountStateFromSDK,
  adaptHyperLiquidLedgerUpdateToUserHistoryItem,
  adaptMarketFromSDK,
  adaptOrderToSDK,
  adaptPositionFromSDK,
  adaptPositionTriggerOrderFromSDK,
  buildAssetMapping,
  getOpeningMargin,
  getPerpsDexFromSymbol,
  type HyperLiquidOrder,
  type HyperLiquidOrderType,
  parseAssetName,
  toClientOrderId,
} from './hyperliquid/adapters';
export { actionSchema, feedSchemas, infoSchemas } from './hyperliquid/answerSchemas';
export { checkAnswers, checkFeeds } from './hyperliquid/checkAnswers';
export { getPerpsConnectionAttemptContext, withPerpsConnectionAttemptContext } from './hyperliquid/connectionAttempt';
export {
  type HyperLiquidApiUrls,
  HyperLiquidClientService,
  type HyperLiquidClientServiceOptions,
  type PerpsWalletAdapter,
  toSocketUrl,
} from './hyperliquid/HyperLiquidClientService';
export {
  HyperLiquidProvider,
  type HyperLiquidProviderOptions,
  type PerpsBridges,
} from './hyperliquid/HyperLiquidProvider';
export { HyperLiquidWalletService, type PerpsWallet } from './hyperliquid/HyperLiquidWalletService';
export { type BookTop, processAggregatedOrderBook, processBboData, processL2BookData } from './hyperliquid/orderBook';
export {
  type PerpsSigningAttempt,
  PerpsSigningCache,
  type PerpsSigningStep,
  TradingReadinessCache,
} from './hyperliquid/PerpsSigningCache';
export {
  createStandaloneInfoClient,
  queryStandaloneClearinghouseStates,
  queryStandaloneOpenOrders,
} from './hyperliquid/standaloneInfoClient';
export type { PerpsBuilder, PerpsBuilders } from './hyperliquid/TradingSetup';
export { AccountService } from './services/AccountService';
export {
  DEX_NAME,
  type PerpsOrderReport,
  PerpsOrderReportSchema,
  type TerminalListItem,
  TerminalListItemSchema,
  type TerminalSnapshot,
  type TerminalSnapshotItem,
  TerminalSnapshotItemSchema,
  TerminalSnapshotSchema,
} from './services/backEndSchemas';
export { DataLakeService, type PerpsPositionReport } from './services/DataLakeService';
export {
  buildMarketDataPayload,
  buildUserDataPayload,
  hydrateFromDiskSync,
  persistUserEntriesToDisk,
} from './services/diskCache';
export { EligibilityService } from './services/EligibilityService';
export { FeatureFlagConfigurationService, PERPS_FLAGS } from './services/FeatureFlagConfigurationService';
export { MarketDataService } from './services/MarketDataService';
export {
  type PerpsMarketMetadata,
  TerminalMarketService,
  toMarketInfos,
  toMarketMetadata,
} from './services/TerminalMarketService';
export { type PerpsControllerDependencies, TradingService } from './services/TradingService';
export type * from './types/context';
export type * from './types/orderKinds';
export type * from './types/platform';
export type * from './types/provider';
export type * from './types/records';
export { coalescePerpsRestRequest, resetPerpsRestCacheForTests } from './utils/coalescePerpsRestRequest';
export {
  countSignificantFigures,
  formatHyperLiquidPrice,
  formatHyperLiquidSize,
  getPriceTick,
  hasExceededSignificantFigures,
  roundToSignificantFigures,
  toPlainText,
} from './utils/decimals';
export {
  createErrorResult,
  ensureError,
  isAbortError,
  isHyperLiquidMultiSigRequiredError,
  isHyperLiquidUserNotFoundError,
  isKeyringLockedError,
  perpsError,
} from './utils/errors';
export {
  type FiatOptions,
  formatFundingRate,
  formatLargeNumber,
  formatPerpsFiat,
  formatPositionSize,
  formatVolume,
  PRICE_RANGES_MINIMAL_VIEW,
  PRICE_RANGES_UNIVERSAL,
  type PriceRange,
} from './utils/formatters';
export { getWorstPrice } from './utils/getWorstPrice';
export {
  type CompiledMarketPattern,
  canonicalizeHyperLiquidDexes,
  compileMarketPattern,
  type MarketMatcher,
  shouldIncludeMarket,
  validateMarketPattern,
} from './utils/marketPatterns';
export {
  applyMarketFilters,
  buildProviderCacheKey,
  clonePerpsMarketData,
  getMarketTypeFilter,
  getPerpsDisplaySymbol,
  isSpotMarket,
  type PerpsMarketTypeFilter,
} from './utils/markets';
export {
  buildOrdersArray,
  calculateOrderPriceAndSize,
  calculatePositionSize,
  computeChaseQuotePrice,
  computeScalePriceLadder,
  floorToSizeDecimals,
  getMaxAllowedAmount,
  type OrderPriceAndSizeParams,
  type OrdersArrayParams,
  splitScaleSizes,
  validateOrderPrecision,
} from './utils/orderCalculations';
export {
  adaptTriggerOrderTypeFromSDK,
  classifyTriggerDirection,
  getTriggerDirection,
  getTriggerExecution,
  hashTriggerOrders,
  isExitOrder,
  isLimitExecutionOrderType,
  isStrategyOrderType,
  isTriggerOrderType,
  toSDKTimeInForce,
} from './utils/orderKinds';
export { formatAccountToCaipAccountId, handleRewardsError, isCaipAccountId } from './utils/rewards';
export { filterMarketsByQuery, getMarketMatchRank, MarketMatchRank, rankMarketsByQuery } from './utils/searchMarkets';
export { parseVolume, sortMarkets } from './utils/sortMarkets';
export { parseCommaSeparatedString, stripQuotes } from './utils/text';
export { isLastTransactionResult, isTransactionRecord } from './utils/transactions';
export {
  getMaxOrderValue,
  getSupportedAssets,
  getSupportedPaths,
  validateAssetSupport,
  validateBalance,
  validateCoinExists,
  validatePartialTpslSizes,
  validateStrategyOrderParams,
  validateWithdrawalParams,
} from './utils/validation';
