export const bridgeEvents = {
  POST_TRADE_ACTION: 'Post Trade Action',
  SWAP_PAGE_VIEWED: 'Swap Page Viewed',
  TRADE_CONSIDERED: 'Trade Considered',
} as const;
