/*
 * Combines the allowed chains and the perps markets into two quick lookups, one by chain id and
 * one by market symbol. The result is memoized, so it stays the same object until the ranking or
 * the markets change.
 */
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { usePerpsMarkets } from '~/components/UI/Perps';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';

/** Which assets the wallet can trade. Only those get a trade button. */
export function useTradable() {
  const hasPerps = useSelector(selectPerpsEnabledFlag);
  const showsPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  const ranking = useSelector(selectAllowedChainRanking);
  // Markets are requested only if perps are on both in the wallet and in social trading.
  const { markets } = usePerpsMarkets({ isEnabled: hasPerps && showsPerps });
  return useMemo(() => {
    const chains = new Set<string>(ranking.map(({ chainId }) => chainId));
    // If a symbol occurs twice, the later market wins. The lookup is exact, so 'xyz:BTC' does not
    // find 'BTC'.
    const bySymbol = new Map(markets.map((market) => [market.symbol, market]));
    return {
      isChainServed: (chainId: string): boolean => chains.has(chainId),
      findMarket: (symbol: string) => bySymbol.get(symbol),
    };
  }, [ranking, markets]);
}
export type Tradable = ReturnType<typeof useTradable>;
