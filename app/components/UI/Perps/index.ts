export { PerpsActivityRow } from './activity/PerpsActivityRow';
export { usePerpsActivityItems } from './activity/usePerpsActivityItems';
export { toChartCandles } from './chart/useMarketCandles';
export { perpsAssetLink, perpsLink, perpsMarketsLink } from './frame/links';
export { openPerps, type PerpsTarget, useGetPerpsHomeNavigationTarget } from './frame/openPerps';
export { perpsAnnouncementSheet } from './frame/perpsAnnouncement';
export { formatPercentChange } from './home/percentChange';
export { perpsAction } from './home/perpsAction';
export { CryptoMoversSkeleton, ExplorePill, PerpsPillItem, PillScrollList } from './home/pills';
export { HomepagePerpsHomeSlot } from './homepage/PerpsSection';
export { usePerpsAnalyticsTracker } from './hooks/usePerpsAnalyticsTracker';
export { usePerpsConnectionState, usePerpsLineState } from './hooks/usePerpsConnectionState';
export {
  usePerpsLiveAccount,
  usePerpsLiveFills,
  usePerpsLiveOrders,
  usePerpsLivePositions,
} from './hooks/usePerpsLiveAccount';
export { usePerpsLiveCandles } from './hooks/usePerpsLiveCandles';
export { usePerpsLiveOrderBook } from './hooks/usePerpsLiveOrderBook';
export { usePerpsMarketData } from './hooks/usePerpsMarketData';
export { type PerpsMarketStats, usePerpsMarketStats } from './hooks/usePerpsMarketStats';
export { usePerpsMarkets } from './hooks/usePerpsMarkets';
export { usePerpsOICap } from './hooks/usePerpsOICap';
export { usePerpsLiveFocusedPrice, usePerpsLivePrices, usePerpsPrices } from './hooks/usePerpsPrices';
export { usePerpsTopOfBook } from './hooks/usePerpsTopOfBook';
export { filterAndSortMarkets, getCategoryLabel, normalizeFilterKey } from './markets/marketRules';
export { PerpsMarketRow } from './markets/PerpsMarketRow';
export { perpsDepositAndOrderView, perpsDepositView } from './money/depositViews';
export { usePerpsDeposit, usePerpsDepositRetry, usePerpsWithdrawalRetry } from './money/retries';
export { usePerpsDepositStatus } from './money/usePerpsDepositStatus';
export { usePerpsWithdrawStatus } from './money/usePerpsWithdrawStatus';
export { perpsWithdrawView } from './money/withdrawView';
export { getAssetIconUrls, K_PREFIX_ASSETS } from './parts/assetIcons';
export { colorOfChange, useMarketFigures } from './parts/LivePrice';
export { PerpsAssetLogo } from './parts/PerpsAssetLogo';
export { useIsPerpsProModeActive } from './pro/usePerpsMode';
export { PerpsConnectionProvider, usePerpsConnection } from './providers/PerpsConnectionProvider';
export { PerpsStreamBridge } from './providers/PerpsStreamBridge';
export { PerpsStreamProvider, usePerpsStream } from './providers/PerpsStreamProvider';
export { useWebSocketHealthToastContext, WebSocketHealthToastProvider } from './providers/WebSocketHealthToast';
export type * from './tables';
export { PerpsTokenSection } from './tokenPage/PerpsTokenSection';
export { usePerpsDepositAlert } from './usePerpsDepositAlert';
export { usePerpsSlice } from './usePerpsSlice';
export { usePerpsWarmUp } from './usePerpsWarmUp';
