export const rampsEvents = {
  RAMPS_BUTTON_CLICKED: 'Ramps Button Clicked',
  RAMPS_CHANGE_PROVIDER_BUTTON_CLICKED: 'Ramps Change Provider Button Clicked',
  RAMPS_CHANGE_TOKEN_BUTTON_CLICKED: 'Ramps Change Token Button Clicked',
  RAMPS_CHECKOUT_CLOSED: 'Ramps Checkout Closed',
  RAMPS_CHECKOUT_HTTP_ERROR_RECEIVED: 'Ramps Checkout HTTP Error Received',
  RAMPS_EXTERNAL_LINK_CLICKED: 'Ramps External Link Clicked',
  RAMPS_ORDER_FAILED: 'Ramps Order Failed',
  RAMPS_PAYMENT_METHOD_SELECTED: 'Ramps Payment Method Selected',
  RAMPS_TOKEN_SEARCHED: 'Ramps Token Searched',
  RAMPS_TOKEN_SELECTED: 'Ramps Token Selected',
  RAMPS_TRANSACTION_CONFIRMED: 'Ramps Transaction Confirmed',
  RAMPS_TRANSACTION_FAILED: 'Ramps Transaction Failed',
} as const;
