import { useSelector } from 'react-redux';
import { ONDO_RESTRICTED_COUNTRIES } from '~/components/UI/TokenSecurity';
import { suggestedStockAssetId } from '~/platform/build-settings';
import { getDetectedGeolocation } from '~/selectors/geolocationController';
import { useTokenWatchlistQuery } from './useTokenWatchlistQuery';

/** The native coins of the largest networks, and two dollar stablecoins. */
export const DEFAULT_WATCHLIST_BASE_ASSET_IDS: readonly string[] = [
  'eip155:1/slip44:60',
  'eip155:56/slip44:714',
  'eip155:137/slip44:966',
  'eip155:43114/slip44:9005',
  'eip155:1/erc20:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48',
  'eip155:1/erc20:0xdac17f958d2ee523a2206206994597c13d831ec7',
];

/** Whether this build suggests a stock, and it may be bought in the region. */
export function isSpaceXDefaultEligible(region: string | undefined): boolean {
  const country = region?.split('-')[0]?.toUpperCase();
  return suggestedStockAssetId !== undefined && country !== undefined && !ONDO_RESTRICTED_COUNTRIES.has(country);
}

export function getDefaultWatchlistAssetIds(region: string | undefined): readonly string[] {
  if (!suggestedStockAssetId || !isSpaceXDefaultEligible(region)) return DEFAULT_WATCHLIST_BASE_ASSET_IDS;
  return [suggestedStockAssetId, ...DEFAULT_WATCHLIST_BASE_ASSET_IDS.slice(0, -1)];
}

/** Suggested tokens for a user whose watchlist is empty. */
export function useSuggestedWatchlistItemsQuery() {
  const region = useSelector(getDetectedGeolocation);
  return useTokenWatchlistQuery({
    suggestedTokens: getDefaultWatchlistAssetIds(region),
    suggestedIncludeSpaceX: isSpaceXDefaultEligible(region),
  });
}
