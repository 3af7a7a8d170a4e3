import type { CaipChainId } from '@nembra/primitives';
import { useMemo } from 'react';
import { useRWAToken } from '~/components/UI/Tokens';
import { useTrendingChainIds } from '~/components/UI/Trending';
import { mapWatchlistTokenToTrendingAsset, useSearchedTokens } from '~/components/UI/Watchlist';

/** The tokens or stocks that match a text, on the chosen networks or on all. */
export function useFoundTokens(
  text: string,
  { kind, chainIds }: { kind: 'tokens' | 'stocks'; chainIds?: readonly CaipChainId[] },
) {
  const { isStockToken } = useRWAToken();
  const { data, ...search } = useSearchedTokens(text, useTrendingChainIds(chainIds));
  const found = useMemo(
    () => data.filter((token) => isStockToken(token) === (kind === 'stocks')).map(mapWatchlistTokenToTrendingAsset),
    [data, kind, isStockToken],
  );
  return { data: found, ...search };
}
