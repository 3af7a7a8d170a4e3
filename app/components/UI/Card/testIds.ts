/**
 * Gives the elements of the card screens fixed ids by which they can be found, grouped into one
 * constant object per screen or sheet. The "as const" keeps each id as a literal, read-only type,
 * so a mistyped key fails to compile. Many ids start with the name of their screen, which keeps
 * equal parts such as titles and containers apart; those without such a prefix need more care when
 * a new id is added. The values are plain strings, so a test that spells one out, instead of using
 * the constant, breaks silently when it changes.
 */
export const CardWelcomeSelectors = {
  VERIFY_ACCOUNT_BUTTON: 'verify-account-button',
  NOT_NOW_BUTTON: 'card-not-now-button',
  WELCOME_TO_CARD_TITLE_TEXT: 'welcome-to-card-title-text',
  WELCOME_TO_CARD_DESCRIPTION_TEXT: 'welcome-to-card-description-text',
  CARD_IMAGE: 'card-image',
} as const;

/**
 * VERIFY_ACCOUNT_BUTTON has the same value here as in CardWelcomeSelectors. With both screens
 * mounted, a search for it can match twice, so it should be narrowed to one screen. The UK form
 * has its own id for the error text, separate from LOGIN_ERROR_TEXT, and the code step has two:
 * one for the field and one for the step.
 */
export const CardAuthenticationSelectors = {
  VERIFY_ACCOUNT_BUTTON: 'verify-account-button',
  SIGNUP_BUTTON: 'signup-button',
  EMAIL_FIELD: 'email-field',
  PASSWORD_FIELD: 'password-field',
  PASSWORD_VISIBILITY_TOGGLE: 'password-visibility-toggle',
  FORGOT_PASSWORD_BUTTON: 'forgot-password-button',
  LOGIN_ERROR_TEXT: 'login-error-text',
  US_LOCATION_BOX: 'us-location-box',
  INTERNATIONAL_LOCATION_BOX: 'international-location-box',
  UK_LOCATION_BOX: 'uk-location-box',
  UK_ACCOUNT_SELECT: 'uk-account-select',
  UK_LOGIN_ERROR_TEXT: 'uk-login-error-text',
  OTP_CODE_FIELD: 'otp-code-field',
  OTP_CODE_FIELD_ERROR: 'otp-code-field-error',
  OTP_CONFIRM_BUTTON: 'otp-confirm-button',
  OTP_BACK_TO_LOGIN_BUTTON: 'otp-back-to-login-button',
  OTP_RESEND_VERIFICATION: 'otp-resend-verification',
  OTP_ERROR_TEXT: 'otp-error-text',
} as const;

/**
 * The last two ids start with "card-add-funds-" and not with "card-home-", so a search by the
 * common prefix does not find them. OLD_DATA, WAITING_APPROVAL and NO_CARD name conditions of the
 * screen rather than controls, which lets a test tell these conditions apart without reading
 * translated text.
 */
export const CardHomeSelectors = {
  CONTAINER: 'card-home-container',
  BALANCE: 'card-home-balance',
  FUNDING_SOURCE: 'card-home-funding-source',
  DETAILS_BUTTON: 'card-home-details-button',
  DETAILS_IMAGE: 'card-home-details-image',
  ADD_FUNDS_BUTTON: 'card-home-add-funds-button',
  RAISE_LIMIT_BUTTON: 'card-home-raise-limit-button',
  ENABLE_CARD_BUTTON: 'card-home-enable-card-button',
  RETRY_BUTTON: 'card-home-retry-button',
  OLD_DATA: 'card-home-old-data',
  WAITING_APPROVAL: 'card-home-waiting-approval',
  NO_CARD: 'card-home-no-card',
  VIEW_ALL: 'card-home-view-all',
  LIMIT_ROW: 'card-home-limit-row',
  FREEZE_SWITCH: 'card-home-freeze-switch',
  PIN_ROW: 'card-home-pin-row',
  ORDER_ROW: 'card-home-order-row',
  CASHBACK_ROW: 'card-home-cashback-row',
  CREDIT_ROW: 'card-home-credit-row',
  TERMS_ROW: 'card-home-terms-row',
  SUPPORT_ROW: 'card-home-support-row',
  SIGN_OUT_ROW: 'card-home-sign-out-row',
  SIGN_IN_BUTTON: 'card-home-sign-in-button',
  FUND_WITH_CASH: 'card-add-funds-cash',
  FUND_BY_SWAP: 'card-add-funds-swap',
} as const;

/**
 * The image and its skeleton have different ids, so a test can wait for PIN_IMAGE and not take the
 * placeholder for the loaded PIN.
 */
export const ViewPinBottomSheetSelectors = {
  BOTTOM_SHEET: 'view-pin-bottom-sheet',
  PIN_IMAGE: 'view-pin-image',
  PIN_IMAGE_SKELETON: 'view-pin-image-skeleton',
} as const;

/**
 * These values start with "card-password-", unlike 'password-field' of the sign-in, so the two
 * password inputs stay distinct.
 */
export const PasswordBottomSheetSelectors = {
  PASSWORD_INPUT: 'card-password-input',
  CONFIRM_BUTTON: 'card-password-confirm-button',
} as const;

/**
 * The locked rows have ids of their own, so 'account-row' and 'account-row-locked' must be matched
 * exactly: a search for the first as a mere prefix would also find the locked and the money
 * account rows. The row ids carry no screen prefix, and other screens should not reuse them.
 */
export const SpendingLimitSelectors = {
  LOADING_INDICATOR: 'spending-limit-loading-indicator',
  ERROR_CONTAINER: 'spending-limit-error-container',
  RETRY_BUTTON: 'spending-limit-retry-button',
  ACCOUNT_ROW: 'account-row',
  ACCOUNT_ROW_LOCKED: 'account-row-locked',
  ACCOUNT_ROW_MONEY_ACCOUNT: 'account-row-money-account',
  TOKEN_ROW: 'token-row',
  TOKEN_ROW_LOCKED: 'token-row-locked',
  SPENDING_LIMIT_ROW: 'spending-limit-row',
  LIMIT_INPUT: 'spending-limit-input',
  CONFIRM_BUTTON: 'spending-limit-confirm-button',
} as const;

/**
 * CARD_IMAGE is a key in several groups, but its value differs: 'choose-your-card-image' here,
 * 'card-image' on the welcome screen and 'order-completed-card-image' after the order. Import the
 * group of the right screen, since the key alone does not tell them apart.
 */
export const ChooseYourCardSelectors = {
  CONTAINER: 'choose-your-card-container',
  TITLE: 'choose-your-card-title',
  CARD_CAROUSEL: 'choose-your-card-carousel',
  CARD_IMAGE: 'choose-your-card-image',
  CARD_NAME: 'choose-your-card-name',
  CARD_PRICE: 'choose-your-card-price',
  CONTINUE_BUTTON: 'choose-your-card-continue-button',
  UPGRADE_TO_METAL_BUTTON: 'choose-your-card-upgrade-to-metal-button',
} as const;

/** The two ids of the order's rows are followed by "-" and the row's index. */
export const ReviewOrderSelectors = {
  CONTAINER: 'review-order-container',
  TITLE: 'review-order-title',
  SUBTITLE: 'review-order-subtitle',
  SHIPPING_ADDRESS_CARD: 'review-order-shipping-address-card',
  ADDRESS_LINE_1: 'review-order-address-line-1',
  ADDRESS_LINE_2: 'review-order-address-line-2',
  ADDRESS_CITY_STATE_ZIP: 'review-order-address-city-state-zip',
  ORDER_SUMMARY: 'review-order-summary',
  ORDER_ITEM: 'review-order-item',
  ORDER_ITEM_PRESSABLE: 'review-order-item-pressable',
  PAY_BUTTON: 'review-order-pay-button',
  PAYMENT_ERROR: 'review-order-payment-error',
  PAY_LOADING: 'review-order-pay-loading',
  PAYMENT_ON_ITS_WAY: 'review-order-payment-on-its-way',
} as const;

/**
 * Loading, failure and the web view have separate ids, so a test can tell which of them the modal
 * shows.
 */
export const DaimoPayModalSelectors = {
  CONTAINER: 'daimo-pay-modal-container',
  CLOSE_BUTTON: 'daimo-pay-modal-close-button',
  RETRY_BUTTON: 'daimo-pay-modal-retry-button',
  WEBVIEW: 'daimo-pay-modal-webview',
  LOADING_INDICATOR: 'daimo-pay-modal-loading-indicator',
  ERROR_TEXT: 'daimo-pay-modal-error-text',
} as const;

/**
 * The link and the two buttons have separate ids, so a test can check each way out of the modal by
 * itself.
 */
export const RecurringFeeModalSelectors = {
  CONTAINER: 'recurring-fee-modal-container',
  TITLE: 'recurring-fee-modal-title',
  DESCRIPTION: 'recurring-fee-modal-description',
  LEARN_MORE_LINK: 'recurring-fee-modal-learn-more-link',
  GOT_IT_BUTTON: 'recurring-fee-modal-got-it-button',
  CLOSE_BUTTON: 'recurring-fee-modal-close-button',
} as const;

/**
 * The subtitle and the description are separate texts with separate ids; a test for one does not
 * cover the other.
 */
export const OrderCompletedSelectors = {
  CONTAINER: 'order-completed-container',
  CARD_IMAGE: 'order-completed-card-image',
  TITLE: 'order-completed-title',
  SUBTITLE: 'order-completed-subtitle',
  DESCRIPTION: 'order-completed-description',
  SET_UP_CARD_BUTTON: 'order-completed-set-up-card-button',
} as const;

/**
 * Covers both choosing and confirming the PIN. Each has its own root id, and SUBMIT_BUTTON belongs
 * with CONFIRM_ROOT by its "confirm-card-pin-" prefix, while the others start with
 * "set-card-pin-".
 */
export const SetCardPinSelectors = {
  ROOT: 'set-card-pin-root',
  CONFIRM_ROOT: 'confirm-card-pin-root',
  PIN_DOTS: 'set-card-pin-dots',
  CONTINUE_BUTTON: 'set-card-pin-continue-button',
  SUBMIT_BUTTON: 'confirm-card-pin-submit-button',
  INLINE_ERROR: 'set-card-pin-inline-error',
} as const;

export const CashbackSelectors = {
  CONTAINER: 'cashback-container',
  BALANCE_TITLE: 'cashback-balance-title',
  DETAILS_CARD: 'cashback-details-card',
  FUNDING_WARNING: 'cashback-funding-warning',
  TO_ROW: 'cashback-to-row',
  WITHDRAW_BUTTON: 'cashback-withdraw-button',
} as const;

/**
 * Repeats the keys of CashbackSelectors with another prefix and adds REFUND_INFO_BUTTON. For
 * instance, WITHDRAW_BUTTON is 'cashback-withdraw-button' there and
 * 'credit-redeem-withdraw-button' here, so shared code has to be given the matching group.
 */
export const CreditRedeemSelectors = {
  CONTAINER: 'credit-redeem-container',
  BALANCE_TITLE: 'credit-redeem-balance-title',
  DETAILS_CARD: 'credit-redeem-details-card',
  FUNDING_WARNING: 'credit-redeem-funding-warning',
  REFUND_INFO_BUTTON: 'credit-redeem-refund-info-button',
  TO_ROW: 'credit-redeem-to-row',
  WITHDRAW_BUTTON: 'credit-redeem-withdraw-button',
} as const;

/**
 * Has two ids for amounts besides the usual sheet parts, so the money account's share and the
 * refund's can be checked separately.
 */
export const CreditBalanceTooltipSheetSelectors = {
  CONTAINER: 'credit-balance-tooltip-container',
  CLOSE_BUTTON: 'credit-balance-tooltip-close-button',
  TITLE: 'credit-balance-tooltip-title',
  DESCRIPTION: 'credit-balance-tooltip-description',
  MONEY_ACCOUNT_AMOUNT: 'credit-balance-tooltip-money-account-amount',
  REFUND_AMOUNT: 'credit-balance-tooltip-refund-amount',
} as const;

/**
 * The prefix differs from the balance sheet's only in "refund" for "balance", so the two are
 * easily confused in a test.
 */
export const CreditRefundTooltipSheetSelectors = {
  CONTAINER: 'credit-refund-tooltip-container',
  CLOSE_BUTTON: 'credit-refund-tooltip-close-button',
  TITLE: 'credit-refund-tooltip-title',
  DESCRIPTION: 'credit-refund-tooltip-description',
} as const;
