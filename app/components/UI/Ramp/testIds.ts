export const TokenSelectionSelectors = { LOADING_INDICATOR: 'token-selection-loading-indicator' } as const;
export const selectTokenSelectors = { TOKEN_SELECT_MODAL_SEARCH_INPUT: 'token-select-modal-search-input' } as const;

export const BUILD_QUOTE_TEST_IDS = {
  BACK_BUTTON: 'build-quote-back-button',
  SETTINGS_BUTTON: 'build-quote-settings-button',
  AMOUNT_INPUT: 'amount-input',
  PAYMENT_PILL: 'build-quote-payment-pill',
  ACCOUNT_PICKER: 'ramps-account-picker',
  ACTION_MESSAGE_PLACEHOLDER: 'build-quote-action-message-placeholder',
  CONTINUE_BUTTON: 'build-quote-continue-button',
  quickAmount: (amount: number) => `quick-amounts-button-${amount}`,
} as const;

export const PAYMENT_SELECTION_MODAL_TEST_IDS = {
  HEADER_CLOSE_BUTTON: 'payment-selection-modal-header-close',
} as const;
export const paymentMethodTestId = (id: string) => `payment-method-${id || 'unknown'}`;

export const TOKEN_NOT_AVAILABLE_MODAL_TEST_IDS = {
  MODAL: 'token-unavailable-for-provider-modal',
  CLOSE_BUTTON: 'bottomsheetheader-close-button',
  CHANGE_TOKEN_BUTTON: 'token-unavailable-change-token-button',
  CHANGE_PROVIDER_BUTTON: 'token-unavailable-change-provider-button',
} as const;

export const REGION_SELECTOR_TEST_IDS = {
  BACK_BUTTON: 'back-button',
  CLEAR_BUTTON: 'region-selector-clear-button',
} as const;
