export {
  CHART_DATA_THRESHOLD,
  CHART_INTERVAL_CONFIGS,
  DEFAULT_TOKEN_OVERVIEW_CHART_INTERVAL,
  isTokenOverviewChartInterval,
  TIME_PERIOD_MS,
  type TimePeriod,
  TOKEN_OVERVIEW_CHART_HEIGHT,
  TOKEN_OVERVIEW_CHART_INTERVALS,
  TOKEN_OVERVIEW_TIME_RANGE_ROW_HEIGHT,
  type TokenOverviewChartInterval,
} from './chart';
export { BaseControlBar, type BaseControlBarProps } from './controls/BaseControlBar';
export { TokenListControlBar, type TokenListControlBarProps } from './controls/TokenListControlBar';
export { TOKEN_LIST_LINKS, type TokenListLinks } from './links';
export { TokenListItem } from './list/TokenListItem';
export { TokenListSkeleton } from './list/TokenListSkeleton';
export { TokensEmptyState, type TokensEmptyStateProps } from './list/TokensEmptyState';
export { getFallbackAssetImageUrls } from './pictures/getFallbackAssetImageUrls';
export { TokenAvatar, type TokenAvatarProps } from './pictures/TokenAvatar';
export { useSmartImageFallback } from './pictures/useSmartImageFallback';
export { StockBadge } from './stocks/StockBadge';
export { useRWAToken } from './stocks/useRWAToken';
export { TokensSection } from './TokensSection';
export type * from './tables';
export {
  BALANCE_TEST_ID,
  getAssetTestId,
  SECONDARY_BALANCE_BUTTON_TEST_ID,
  SECONDARY_BALANCE_TEST_ID,
  TOKEN_AMOUNT_BALANCE_TEST_ID,
  WalletAssetSelectorsIDs,
  WalletAssetSelectorsRegex,
  WalletAssetSelectorsText,
  WalletViewSelectorsIDs,
} from './testIds';
export { useBalanceRefresh, useRefreshTokens } from './useRefreshTokens';
export { deriveBalanceFromAssetMarketDetails } from './util/deriveBalanceFromAssetMarketDetails';
export { refreshTokens } from './util/refreshTokens';
export {
  announceHiddenToken,
  type HiddenToken,
  ignoreEvmToken,
  type RemoveEvmToken,
  type RemoveNonEvmToken,
  removeEvmToken,
  removeNonEvmToken,
} from './util/removeToken';
export { type EvmConfigurations, performEvmTokenRefresh, REFRESH_TIMEOUT_MS } from './util/tokenRefreshUtils';
