export { buildQuoteRequest } from './buildQuoteRequest';
export { formatCurrency, formatMinimumReceived, getCurrencySymbol } from './formats';
export {
  BridgeTabKey,
  KestlyticsSwapsEventSource,
  PriceImpactModalType,
  RecurringScheduleErrorCode,
  SwapBridgeNavigationLocation,
  TokenWarningModalMode,
} from './places';
export {
  formatNetworkFee,
  getNativeFee,
  getNembraFeePercent,
  getQuoteRefreshRate,
  isGaslessQuote,
  isQuoteExpired,
  isQuoteNetworkFeeUnavailable,
  nameProvider,
  shouldRefreshQuote,
} from './quoteFacts';
export { getBridgeTokenSecurityConfig, getSecurityWarnings, isNegativeSecurityType } from './security';
export {
  ARC_CAIP_CHAIN_ID,
  ARC_HEX_CHAIN_ID,
  ARC_NATIVE_ASSET_ID,
  ARC_NATIVE_ASSET_ID_LEGACY,
  ARC_USDC_BRIDGE_TOKEN,
  ARC_USDC_ERC20_ADDRESS,
  Bip44TokensForDefaultPairs,
  BRIDGE_CHAINID_COMMON_TOKEN_PAIR,
  BridgeTokenMetadata,
  convertAPITokensToBridgeTokens,
  convertApiTokenToBridgeToken,
  DefaultSwapDestTokens,
  findNativeSourceToken,
  formatBatchSellStablecoinAssetId,
  getAssetIdOfBridgeToken,
  getAssetImageUrl,
  getBridgeTokenMetadata,
  getDefaultDestToken,
  getNativeSourceToken,
  getPlainAddress,
  getSwapDestToken,
  getTokenIconUrl,
  getTokenImageSource,
  isArcTokenUSDC,
  isSameBridgeToken,
  isStockRwaBridgeToken,
  normalizeEvmAssetId,
  normalizeTokenAddress,
  tokenMatchesQuery,
} from './tokens';
export {
  findTradeStop,
  formatPriceImpact,
  getPriceImpactThresholds,
  getPriceImpactViewData,
  hasMissingPriceData,
  type PriceImpactLevel,
  type PriceImpactThresholds,
  TradeStop,
} from './tradeChecks';
export { isTradeBeingSubmitted, releaseTradeGuard, submitTradeOnce, subscribeToTradeGuard } from './tradeGuard';
export {
  formatFiatInputAmount,
  formatSecondaryTokenAmount,
  formatTokenInputAmountFromFiat,
  readTypedAmount,
  takeShareOfBalance,
} from './typedAmounts';
export {
  calcTokenFiatRate,
  calcTokenFiatValue,
  calcUsdAmountFromFiat,
  convertFiatToUsd,
  exceedsPriceImpactErrorThreshold,
  exchangeRateFromMarketData,
  getDisplayCurrencyValue,
  parsePriceImpact,
  type TokenRates,
  trimTrailingZeros,
} from './values';
