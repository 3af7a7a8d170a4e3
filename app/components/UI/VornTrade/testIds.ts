export const VornTradeSelectorsIDs = {
  SCREEN: 'vorn-trade-screen',
  DIRECTION: 'vorn-trade-direction',
  AMOUNT: 'vorn-trade-amount',
  RECEIVED: 'vorn-trade-received',
  SUBMIT: 'vorn-trade-submit',
  MESSAGE: 'vorn-trade-message',
  QUOTE: 'vorn-trade-quote',
  PURCHASE: 'vorn-trade-purchase',
  CANCEL: 'vorn-trade-cancel',
} as const;
