/** Price impacts are in percent, times in milliseconds. */
export const swapsFlags = {
  bridgeConfigV2: {
    refreshRate: 30_000,
    chainRanking: [
      { chainId: 'eip155:1', name: 'Ethereum' },
      { chainId: 'eip155:42161', name: 'Arbitrum' },
      { chainId: 'eip155:8453', name: 'Base' },
      { chainId: 'eip155:10', name: 'Optimism' },
      { chainId: 'eip155:56', name: 'BNB Chain' },
      { chainId: 'eip155:137', name: 'Polygon' },
      { chainId: 'eip155:59144', name: 'Tivra' },
      { chainId: 'eip155:43114', name: 'Avalanche' },
      { chainId: 'eip155:1329', name: 'Sei' },
      { chainId: 'eip155:143', name: 'Monad' },
      { chainId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp', name: 'Solana' },
    ],
    priceImpactThreshold: { warning: 5, error: 25 },
  },
  batchSell: { enabled: true },
};
