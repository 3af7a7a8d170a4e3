import { DEFAULT_CHAIN_RANKING } from '@nembra/bridge-controller';

/** The networks that come first. All others follow in the wallet's own order. */
const FIRST = ['eip155:1', 'eip155:42161', 'eip155:8453', 'eip155:10', 'eip155:56', 'eip155:137', 'eip155:59144'];

/** Price impacts are in percent, times in milliseconds. */
export const swapsFlags = {
  bridgeConfigV2: {
    refreshRate: 30_000,
    chainRanking: [
      ...FIRST.flatMap((chainId) => DEFAULT_CHAIN_RANKING.filter((network) => network.chainId === chainId)),
      ...DEFAULT_CHAIN_RANKING.filter(({ chainId }) => !FIRST.includes(chainId)),
      { chainId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp', name: 'Solana' },
    ],
    priceImpactThreshold: { warning: 5, error: 25 },
  },
  batchSell: { enabled: true },
};
