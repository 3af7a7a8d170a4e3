export { getWatchlistAssetType, isWatchlistTokenListItemSource, WatchlistAnalytics } from './analytics';
export {
  mapWatchlistTokenToTrendingAsset,
  type TrendingRowAsset,
  type WatchedToken,
} from './mapWatchlistTokenToTrendingAsset';
export { tokenWatchlistQueryKeys } from './storage';
export { useSuggestedWatchlistItemsQuery } from './suggestions';
export { TokenPageStar } from './TokenPageStar';
export { TrendingTokenRowItem, type TrendingTokenRowItemProps } from './TrendingTokenRowItem';
export { useSearchedTokens } from './useSearchedTokens';
export { useTokenWatchlistQuery } from './useTokenWatchlistQuery';
export { WatchlistSection } from './WatchlistSection';
export { WatchlistStarButton } from './WatchlistStarButton';
