/**
 * Names the events of quick buy, swap pages and trades; the swap and quick buy tests use several.
 */
export const bridgeEvents = {
  QUICK_BUY_COMPLETED: 'Quick Buy Completed',
  QUICK_BUY_DISMISSED: 'Quick Buy Dismissed',
  QUICK_BUY_INTERACTED: 'Quick Buy Interacted',
  QUICK_BUY_OPENED: 'Quick Buy Opened',
  QUICK_BUY_SUBMITTED: 'Quick Buy Submitted',
  POST_TRADE_ACTION: 'Post Trade Action',
  SWAP_PAGE_VIEWED: 'Swap Page Viewed',
  TRADE_CONSIDERED: 'Trade Considered',
} as const;
