/** Prediction markets: markets, prices, bets, positions and payouts. */

export type {
  BetslipDismissal,
  FeedView,
  MarketDetailsView,
  PositionsView,
} from './analytics/PredictAnalytics';
export {
  PredictDismissalMethod,
  PredictEventProperties,
  PredictEventValues,
  PredictTradeStatus,
} from './analytics/vocabulary';
export {
  COLLATERAL_TOKEN_DECIMALS,
  CONDITIONAL_TOKEN_DECIMALS,
  GEO_BLOCKED_COUNTRIES,
  MINIMUM_BET,
  OrderType,
  PAYMENT_SELECTOR_NAVIGATION_SAFETY_UNLOCK_MS,
  PAYMENT_SELECTOR_NAVIGATION_UNLOCK_DELAY_MS,
  POLYMARKET_PROVIDER_ID,
  PREDICT_ACTIVITY_PAGE_SIZE,
  PREDICT_BALANCE_CHAIN_ID,
  PREDICT_BALANCE_PLACEHOLDER_ADDRESS,
  PREDICT_BALANCE_TOKEN_KEY,
  PREDICT_CHAIN_ID,
  PREDICT_CONSTANTS,
  PREDICTION_ERROR_TRANSACTION_BATCH_ID,
  SignatureType,
  UtilsSide,
} from './constants';
export {
  ensureError,
  NothingToClaimError,
  PendingResolutionError,
  PREDICT_ERROR_CODES,
  PredictError,
  type PredictErrorCode,
  predictErrorRegistry,
} from './errors';
export {
  type PredictFeedBanner,
  PredictFeedBannerPosition,
  PredictFeedBannerSchema,
  PredictFeedBannerSeverity,
  PredictFeedCarouselSchema,
  type PredictSportsFeed,
  PredictSportsFeedChipSchema,
  PredictSportsFeedSchema,
  PredictSportsFeedTabSchema,
  PredictWimbledonTabSchema,
} from './feedSchemas';
export { type PredictFeatureFlags, resolvePredictFeatureFlags } from './flags';
export {
  calculateNetAmount,
  formatCents,
  formatCurrencyValue,
  formatPercentage,
  formatPositionSize,
  formatPredictUnrealizedPnLStringParts,
  formatPrice,
  formatPriceWithSubscriptNotation,
  getRecurrence,
  Recurrence,
} from './formatters';
export { findByAddress } from './host';
export { KALSHI_VENUE_ID, marketDataQueries, type NextFeedParams } from './next/marketDataQueries';
export {
  PREDICT_NEXT_FEATURE_NAME,
  type PredictMarketDataServiceActions,
  PredictNextController,
  type PredictNextControllerMessenger,
  type PredictNextControllerOptions,
  type WithPredictNextTrace,
} from './next/PredictNextController';
export type {
  NextVenueEvent,
  NextVenueFeedPage,
  NextVenueGame,
  NextVenueMarket,
  NextVenueOutcome,
  NextVenueStatus,
  NextVenueTeam,
} from './next/records';
export {
  getDefaultPredictControllerState,
  PredictController,
  type PredictControllerActions,
  type PredictControllerEvents,
  type PredictControllerMessenger,
  type PredictControllerOptions,
} from './PredictController';
export type { CryptoPriceUpdate } from './polymarket/averageOver';
export { createPolymarketCallbacks } from './polymarket/createPolymarketCallbacks';
export { getBuyAllInCostInCents, getBuyPaymentInCents } from './polymarket/previews';
export type {
  MarketPriceUpdate,
  OrderBookState,
  PredictConnectionStatus,
} from './polymarket/WebSocketManager';
export { WebSocketManager } from './polymarket/WebSocketManager';
export {
  type BookTop,
  getDisplayBuyPrice,
  getPredictBuyPrice,
  getPredictMidPrice,
  isValidPrice,
} from './priceRules';
export { HexSchema, parse, unwrapRemoteFeatureFlag } from './schemas';
export { findLiveMarket, findNearestMarket, SERIES_MAX_EVENTS } from './series/series';
export {
  getLeagueTeamOrder,
  isDrawCapableMarket,
  isDrawToken,
  type PredictPick,
  resolvePredictSportCardButtons,
} from './sports/cardButtons';
export { applyGameUpdate, type GameUpdate } from './sports/GameCache';
export { formatPeriodDisplay, getBuyOutcomeImage } from './sports/gameParser';
export { getPrimarySportsCardOutcomes } from './sports/getPrimarySportsCardOutcomes';
export {
  isEsportsLeague,
  isSoccerLeague,
  isTennisLeague,
} from './sports/leagues';
export { isLineOutcomeType, isMoneylineMarketType, isSpreadOutcomeType } from './sports/marketTypes';
export {
  buildOutcomeGroups,
  DEFAULT_GROUP_KEY,
  filterGroupableOutcomes,
  getDisplayedSpreadLine,
  type PredictOutcomeGroup,
} from './sports/outcomeGroups';
export { findTeam } from './sports/teamNames';
export { findClaimedPositions } from './trading/findClaimedPositions';
export { isPredictTransaction } from './trading/isPredictTransaction';
export type * from './trading/records';
export type * from './types/account';
export {
  ActiveOrderState,
  PredictActivityType,
  PredictPositionStatus,
  Side,
} from './types/account';
export type * from './types/events';
export type * from './types/game';
export type * from './types/market';
export { OPEN_PREDICT_OUTCOME_STATUS, PredictMarketStatus } from './types/market';
export type * from './types/platform';
export type * from './types/prices';
export { PredictPriceHistoryInterval } from './types/prices';
export type * from './types/provider';
export type * from './types/signer';
export type * from './types/state';
