/*
 * Reads the token balances of one wallet on the programme's chain through a cached query. The
 * result stays fresh for ten seconds, and the query is subscribed while the screen has focus.
 */
import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { readVornTokenBalances } from '~/util/vorn/transactions';

const FRESH_MS = 10_000;

/** The wallet's balances of the programme's tokens, as raw amounts by lower-case token address. */
export function useVornBalances(config: VornPublicConfig, wallet: Hex, { enabled }: { enabled: boolean }) {
  return useQuery({
    queryKey: ['vorn', 'balances', config.chainId, wallet],
    queryFn: async () => {
      const { provider } = await requireVornNetworkClient(config, true);
      // The configuration is treated like one more payment route, since it can list payment assets
      // of its own. A missing list counts as empty.
      const assets = [config, ...(config.paymentRoutes ?? [])].flatMap(({ paymentAssets = [] }) => paymentAssets);
      const tokens = [config.vornToken, config.usdtToken, ...assets.map(({ tokenAddress }) => tokenAddress)];
      return readVornTokenBalances(provider, tokens, wallet);
    },
    // Structural sharing does not support bigint values.
    structuralSharing: false,
    staleTime: FRESH_MS,
    enabled,
    subscribed: useIsFocused(),
  });
}
