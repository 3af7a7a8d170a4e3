export {
  TrendingTokenNetworkBottomSheet,
  TrendingTokenPriceChangeBottomSheet,
  TrendingTokenTimeBottomSheet,
} from './filters/sheets';
export { FilterSheets, TrendingFilterBar, useFilterSheets } from './filters/TrendingFilterBar';
export { useNetworkName } from './filters/useNetworkName';
export { type TrendingFilters, useTrendingFilters } from './filters/useTrendingFilters';
export { NetworkOption, NetworkToCaipChainId, TRENDING_NETWORKS_LIST, useTrendingChainIds } from './networks';
export {
  getPriceChangeFieldKey,
  mapSortByToTimeOption,
  mapTimeOptionToSortBy,
  PriceChangeOption,
  SortDirection,
  TimeOption,
} from './options';
export { PercentageChange } from './PercentageChange';
export { filterLowQualityTokens, sortTrendingTokens } from './sortTrendingTokens';
export { TrendingTokensBottomSheetTestIds } from './testIds';
export { TokenMoverPill, type TokenMoverPillProps } from './tokens/TokenMoverPill';
export { TrendingTokenLogo, useTokenLogo } from './tokens/TrendingTokenLogo';
export { type TrendingRequest, useTrendingTokens } from './tokens/useTrendingTokens';
export { getCaipChainIdFromAssetId, trackExploreInteracted, trackTokenTapped } from './trackExploreInteracted';
export { type Feed, type RefreshSignal, useFeedRefresh } from './useFeedRefresh';
