export const TransactionPayComponentIDs = {
  AMOUNT: 'custom-amount',
  EDIT_AMOUNT: 'custom-amount-edit',
  FEES: 'pay-fees-row',
  FROM: 'pay-from-row',
  PAY_WITH_ROW: 'pay-with-row',
  PAY_WITH_SYMBOL: 'pay-with-symbol',
  RECEIVED: 'pay-received-row',
  TIME: 'pay-time-row',
  TOTAL: 'pay-total-row',
} as const;

export const CustomAmountInfoTestIds = {
  BOTTOM_BLOCK: 'custom-amount-info-bottom-block',
  REVIEW_ROWS: 'custom-amount-info-review-rows',
} as const;

export const PayWithSheetTestIds = {
  CONTAINER: 'pay-with-sheet',
  OTHER_TOKENS: 'pay-with-other-tokens',
  SEARCH: 'pay-with-search',
  token: (chainId: string, address: string) => `pay-with-token-${chainId}-${address.toLowerCase()}`,
} as const;
