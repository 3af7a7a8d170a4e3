/** What one whole unit costs in dollars at the start, by symbol. The ticket has no price. */
export const dollarPrices = {
  ETH: 2500,
  BNB: 600,
  POL: 0.25,
  SEI: 0.2,
  MON: 0.04,
  AVAX: 20,
  LUSD: 1,
  USDC: 1,
  USDT: 1,
  LCOIN: 1.84,
  LPUDDLE: 4,
  LRISKY: 0.35,
  LSPAM: 0.0000000012,
  LTRAP: 12,
  LSTOCK: 240,
} as const;
