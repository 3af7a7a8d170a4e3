export const ActivityScreenSelectorsIDs = {
  SAFE_AREA_VIEW: 'activity-screen-safe-area-view',
  HEADER: 'activity-screen-header',
  SEARCH_BUTTON: 'activity-screen-search-button',
  SEARCH_INPUT: 'activity-screen-search-input',
  LIST: 'activity-screen-list',
  EMPTY_STATE: 'activity-screen-empty-state',
  NETWORK_FILTER_CHIP: 'activity-screen-network-filter-chip',
  NETWORK_FILTER_SHEET: 'activity-screen-network-filter-sheet',
  NETWORK_FILTER_OPTION_PREFIX: 'network-select-',
  TYPE_FILTER_CHIP: 'activity-screen-type-filter-chip',
  TYPE_FILTER_SHEET: 'activity-screen-type-filter-sheet',
  TYPE_FILTER_OPTION_PREFIX: 'activity-screen-type-filter-option-',
  PERPS_FILTER_CHIP: 'activity-screen-perps-filter-chip',
  PERPS_FILTER_SHEET: 'activity-screen-perps-filter-sheet',
  PERPS_FILTER_OPTION_PREFIX: 'activity-screen-perps-filter-option-',
} as const;

export const ActivityListSelectorsIDs = {
  CONTAINER: 'activity-list',
  LOADING_INDICATOR: 'activity-list-loading',
  LOAD_MORE_INDICATOR: 'activity-list-load-more',
  DATE_HEADER: 'activity-list-date-header',
  NOTICE: 'activity-list-notice',
} as const;

/** Test ids of the older layout. */
export const UnifiedTransactionsViewSelectorsIDs = { CONTAINER: 'unified-transactions-view' } as const;
export const TransactionDetailsModalSelectorsIDs = {
  BODY: 'details-modal',
  TITLE: 'details-modal-title',
  CLOSE_ICON: 'details-modal-close-icon',
} as const;

type Suffix = number | string;

export const transactionStatusTestId = (suffix: Suffix) => `transaction-status-${suffix}`;
export const activityListRowItemTestId = (suffix: Suffix) => `transaction-item-${suffix}`;
export const activityListRowTitleTestId = (suffix: Suffix) => `activity-title-${suffix}`;
export const activityListRowSubtitleTestId = (suffix: Suffix) => `activity-subtitle-${suffix}`;
export const activityListRowPendingSpinnerTestId = (suffix: Suffix) => `activity-pending-spinner-${suffix}`;
export const activityListRowPrimaryAmountTestId = (suffix: Suffix) => `activity-primary-amount-${suffix}`;
export const activityListRowSecondaryAmountTestId = (suffix: Suffix) => `activity-secondary-amount-${suffix}`;
export const activityListRowAvatarSingleTestId = (suffix: Suffix) => `activity-row-avatar-single-${suffix}`;
export const activityListRowAvatarStackTestId = (suffix: Suffix) => `activity-row-avatar-stack-${suffix}`;

export const TransactionDetailsSelectorIDs = {
  OPEN_ALLOWANCE: 'transaction-details-open-allowance',
  STATUS: 'transaction-details-status',
  NETWORK_FEE: 'transaction-details-network-fee',
  TRANSACTION_FEE: 'transaction-details-bridge-fee',
  TOTAL: 'transaction-details-total',
  PAID_WITH_SYMBOL: 'transaction-details-paid-with-symbol',
  SUMMARY: 'transaction-details-summary',
  STEP_SUBTITLE: 'progress-list-item-subtitle',
  STEP_SPINNER: 'progress-list-item-pending-spinner',
} as const;

export const ActivityDetailsSelectorsIDs = {
  CONTAINER: 'activity-details',
  AMOUNT_HEADER: 'activity-details-amount-header',
  OUTCOME: 'activity-details-outcome',
  STATUS_ROW: 'activity-details-status-row',
  STATUS_PILL: TransactionDetailsSelectorIDs.STATUS,
  DATE_ROW: 'activity-details-date-row',
  NETWORK_ROW: 'activity-details-network-row',
  FEE_ROW: TransactionDetailsSelectorIDs.NETWORK_FEE,
  TOTAL_ROW: TransactionDetailsSelectorIDs.TOTAL,
  TRANSACTION_ID_COPY: 'activity-details-transaction-id-copy',
  SAVE_CONTACT_BUTTON: 'activity-details-save-contact-button',
  BLOCK_EXPLORER_BUTTON: 'activity-details-block-explorer-button',
  DO_IT_AGAIN_BUTTON: 'activity-details-do-it-again-button',
  RETRY_BUTTON: 'activity-details-retry-button',
  FOOTER: 'activity-details-footer',
} as const;

export const TransactionDetailsFiatOrderIdRowTestIds = { COPY: 'transaction-details-order-id-copy' } as const;

export const CancelSpeedupSelectorsIDs = {
  SPEED_UP_BUTTON: 'pending-speed-up-button',
  CANCEL_BUTTON: 'pending-cancel-button',
  SIGN_BUTTON: 'pending-sign-button',
  CLOSE_GAP_BUTTON: 'pending-close-gap-button',
  SHEET: 'cancel-speedup-sheet',
  NEW_FEE_ROW: 'cancel-speedup-new-fee',
  PROBLEM: 'cancel-speedup-problem',
  CONFIRM_BUTTON: 'cancel-speedup-confirm-button',
} as const;
