/** Price impacts are in percent, times in milliseconds. */
export const swapsFlags = {
  bridgeConfigV2: {
    refreshRate: 30_000,
    chainRanking: [1, 42161, 8453, 10, 56, 137, 59144, 43114, 1329, 143].map((id) => ({ chainId: `eip155:${id}` })),
    priceImpactThreshold: { warning: 5, error: 25 },
    chains: {},
  },
  batchSell: { enabled: true },
};
