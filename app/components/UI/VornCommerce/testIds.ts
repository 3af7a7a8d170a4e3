export const EcosystemSelectorsIDs = {
  SCREEN: 'ecosystem-screen',
  HELD: 'ecosystem-held',
  POSITIONS: 'ecosystem-positions',
  POINTS: 'ecosystem-points',
  REDEEM: 'ecosystem-redeem',
  REVIEW: 'ecosystem-review',
} as const;

export const VornCommerceSelectorsIDs = {
  ORDER_AMOUNT: 'vorn-order-amount',
  ORDER_BUTTON: 'vorn-order-button',
  ORDER_CANCEL: 'vorn-order-cancel',
  ORDER_QUOTE: 'vorn-order-quote',
  ORDER_RATE: 'vorn-order-rate',
  ORDER_NEXT: 'vorn-order-next',
  PAYMENT_MODE: 'vorn-payment-mode',
  MESSAGE: 'vorn-message-',
  RELEASE_AMOUNT: 'vorn-release-amount',
  RELEASE_BUTTON: 'vorn-release-button',
  CLAIM_AMOUNT: 'vorn-claim-amount',
  CLAIM_BUTTON: 'vorn-claim-button',
  REDEMPTION_AMOUNT: 'vorn-redemption-amount',
  REDEMPTION_BUTTON: 'vorn-redemption-button',
  REDEMPTION_CLEAR: 'vorn-redemption-clear',
  REDEMPTION_NEXT: 'vorn-redemption-next',
  REDEMPTION_RECEIVED: 'vorn-redemption-received',
} as const;
