import { createGateSelector } from '~/util/remoteFeatureFlag';

export const TOKEN_DETAILS_TECHNICAL_INDICATORS_FLAG_KEY = 'tokenDetailsTechnicalIndicators';
export const TOKEN_DETAILS_OHLCV_WS_INTEGRATION_FLAG_KEY = 'tokenDetailsOhlcvWsIntegration';
const TOKEN_DETAILS_ADVANCED_CHART_FLAG_KEY = 'tokenDetailsAdvancedChart';
export const TOKEN_LIST_SECURITY_BADGES_FLAG_KEY = 'tokenListSecurityBadges';
export const ASSET_GLOBAL_WATCHLIST_FLAG_KEY = 'assetsGlobalWatchlistV1';

/** Whether the chart offers moving averages. */
export const selectTokenDetailsTechnicalIndicatorsEnabled = createGateSelector(
  TOKEN_DETAILS_TECHNICAL_INDICATORS_FLAG_KEY,
);
/** Whether the chart's last candle is updated live. */
export const selectTokenDetailsOhlcvWsEnabled = createGateSelector(TOKEN_DETAILS_OHLCV_WS_INTEGRATION_FLAG_KEY);
/** Whether a token's page draws candles. */
export const selectTokenDetailsAdvancedChartEnabled = createGateSelector(TOKEN_DETAILS_ADVANCED_CHART_FLAG_KEY);
export const selectTokenListSecurityBadgesEnabled = createGateSelector(TOKEN_LIST_SECURITY_BADGES_FLAG_KEY);
export const selectTokenWatchlistEnabled = createGateSelector(ASSET_GLOBAL_WATCHLIST_FLAG_KEY);
