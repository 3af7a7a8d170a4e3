export const bridgeEvents = {
  SWAP_PAGE_VIEWED: 'Swap Page Viewed',
  TRADE_CONSIDERED: 'Trade Considered',
} as const;
