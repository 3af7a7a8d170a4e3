import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { readVornTokenBalances } from '~/util/vorn/transactions';

const FRESH_MS = 10_000;

/** What the wallet holds of the programme's tokens, in raw amounts by token address in lower case. */
export function useVornBalances(config: VornPublicConfig, wallet: Hex, { enabled }: { enabled: boolean }) {
  return useQuery({
    queryKey: ['vorn', 'balances', config.chainId, wallet],
    queryFn: async () => {
      const { provider } = await requireVornNetworkClient(config, true);
      const assets = [config, ...(config.paymentRoutes ?? [])].flatMap(({ paymentAssets = [] }) => paymentAssets);
      const tokens = [config.vornToken, config.usdtToken, ...assets.map(({ tokenAddress }) => tokenAddress)];
      return readVornTokenBalances(provider, tokens, wallet);
    },
    // A stored answer cannot hold a big whole number, and none is stored.
    structuralSharing: false,
    staleTime: FRESH_MS,
    enabled,
    subscribed: useIsFocused(),
  });
}
