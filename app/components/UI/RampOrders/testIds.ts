export const RampsOrderDetailsSelectorsIDs = {
  CONTAINER: 'ramps-order-details-container',
  CLOSE_BUTTON: 'ramps-order-details-close-button',
  TOKEN_AMOUNT: 'ramps-order-details-token-amount',
  BACK_BUTTON: 'ramps-order-details-back-navbar-button',
  STATUS: 'ramps-order-details-status',
} as const;

export const PROCESSING_INFO_MODAL_TEST_IDS = {
  MODAL: 'processing-info-modal',
  CLOSE_BUTTON: 'processing-info-modal-close-button',
} as const;

export const RampSendSelectorsIDs = {
  CONTAINER: 'ramp-send-container',
  AMOUNT: 'ramp-send-amount',
  CONFIRM: 'ramp-send-confirm',
} as const;

export const getOrderRowTestId = (source: string, id: string) => `orders-list-row-${source}-${id}`;
export const getOrderRowCryptoAmountTestId = (source: string, id: string) =>
  `orders-list-crypto-amount-${source}-${id}`;
export const getOrderRowFiatAmountTestId = (source: string, id: string) => `orders-list-fiat-amount-${source}-${id}`;
