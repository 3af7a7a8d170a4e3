export const BatchSellTokenSelectSelectorsIDs = {
  TOKEN_LIST: 'batch-sell-token-select-token-list',
  TOKEN_ROW: 'batch-sell-token-select-token-row',
  NETWORK_PILL: 'batch-sell-token-select-network-pill',
  NEXT_BUTTON: 'batch-sell-token-select-next-button',
  EMPTY_STATE: 'batch-sell-token-select-empty-state',
  EXPLORE_TOKENS_BUTTON: 'batch-sell-token-select-explore-tokens-button',
  BALANCE_SORT_BUTTON: 'batch-sell-token-select-balance-sort-button',
} as const;

export const BatchSellReviewSelectorsIDs = {
  CONTAINER: 'batch-sell-review-container',
  TOTAL_RECEIVED_INFO_BUTTON: 'batch-sell-review-total-received-info-button',
  TOTAL_RECEIVED_SKELETON: 'batch-sell-review-total-received-skeleton',
  DESTINATION_TOKEN_PILL: 'batch-sell-review-destination-token-pill',
  TOKEN_ROW: 'batch-sell-review-token-row',
  TOKEN_AMOUNT_SKELETON: 'batch-sell-review-token-amount-skeleton',
  HIGH_PRICE_IMPACT_TAG: 'batch-sell-review-high-price-impact-tag',
  TOKEN_SLIDER: 'batch-sell-review-token-slider',
  CUSTOMIZE_BUTTON: 'batch-sell-review-customize-button',
  REMOVE_BUTTON: 'batch-sell-review-remove-button',
  REVIEW_BUTTON: 'batch-sell-review-button',
} as const;

export const BatchSellQuoteDetailsModalSelectorsIDs = {
  SHEET: 'batch-sell-quote-details-sheet',
  CLOSE_BUTTON: 'batch-sell-quote-details-close-button',
  QUOTE_ROW: 'batch-sell-quote-details-row',
  QUOTE_ROW_RECEIVED_AMOUNT_SKELETON: 'batch-sell-quote-details-row-received-amount-skeleton',
  TOTAL_RECEIVED_ROW: 'batch-sell-quote-details-total-received-row',
  TOTAL_RECEIVED_SKELETON: 'batch-sell-quote-details-total-received-skeleton',
  MINIMUM_RECEIVED_ROW: 'batch-sell-quote-details-minimum-received-row',
  MINIMUM_RECEIVED_SKELETON: 'batch-sell-quote-details-minimum-received-skeleton',
  MINIMUM_RECEIVED_INFO_BUTTON: 'batch-sell-quote-details-minimum-received-info-button',
} as const;

export const BatchSellFinalReviewModalSelectorsIDs = {
  SHEET: 'batch-sell-final-review-sheet',
  CLOSE_BUTTON: 'batch-sell-final-review-close-button',
  YOU_SELL_ROW: 'batch-sell-final-review-you-sell-row',
  YOU_SELL_TOGGLE_BUTTON: 'batch-sell-final-review-you-sell-toggle-button',
  SOURCE_TOKEN_AVATAR: 'batch-sell-final-review-source-token-avatar',
  NETWORK_FEE_ROW: 'batch-sell-final-review-network-fee-row',
  NETWORK_FEE_INFO_BUTTON: 'batch-sell-final-review-network-fee-info-button',
  NETWORK_FEE_VALUES_SKELETON: 'batch-sell-final-review-network-fee-values-skeleton',
  SELL_ALL_BUTTON: 'batch-sell-final-review-sell-all-button',
  NEMBRA_FEE_DISCLOSURE: 'batch-sell-final-review-nembra-fee-disclosure',
} as const;

export const BatchSellDestinationTokenSelectorModalSelectorsIDs = {
  SHEET: 'batch-sell-destination-token-selector-modal-sheet',
  CLOSE_BUTTON: 'batch-sell-destination-token-selector-modal-close-button',
  TOKEN_ROW: 'batch-sell-destination-token-selector-modal-token-row',
} as const;

export const BatchSellNetworkFeeInfoModalSelectorsIDs = {
  SHEET: 'batch-sell-network-fee-info-modal-sheet',
  BACK_BUTTON: 'batch-sell-network-fee-info-modal-back-button',
  CLOSE_BUTTON: 'batch-sell-network-fee-info-modal-close-button',
  DESCRIPTION: 'batch-sell-network-fee-info-modal-description',
} as const;

export const BatchSellMinimumReceivedInfoModalSelectorsIDs = {
  SHEET: 'batch-sell-minimum-received-info-modal-sheet',
  BACK_BUTTON: 'batch-sell-minimum-received-info-modal-back-button',
  CLOSE_BUTTON: 'batch-sell-minimum-received-info-modal-close-button',
  DESCRIPTION: 'batch-sell-minimum-received-info-modal-description',
} as const;

export const BatchSellPriceImpactInfoModalSelectorsIDs = {
  SHEET: 'batch-sell-price-impact-info-modal-sheet',
  CLOSE_BUTTON: 'batch-sell-price-impact-info-modal-close-button',
  DESCRIPTION: 'batch-sell-price-impact-info-modal-description',
} as const;
