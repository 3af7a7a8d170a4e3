/**
 * Test ids for this folder's components; SUBMIT, RECEIVED and MESSAGE serve both the form and the
 * open purchase.
 */
export const VornTradeSelectorsIDs = {
  SCREEN: 'vorn-trade-screen',
  OTHER_TOKENS: 'vorn-trade-other-tokens',
  DIRECTION: 'vorn-trade-direction',
  AMOUNT: 'vorn-trade-amount',
  RECEIVED: 'vorn-trade-received',
  SUBMIT: 'vorn-trade-submit',
  MESSAGE: 'vorn-trade-message',
  QUOTE: 'vorn-trade-quote',
  ALLOWED: 'vorn-trade-allowed',
  PURCHASE: 'vorn-trade-purchase',
  CANCEL: 'vorn-trade-cancel',
} as const;
