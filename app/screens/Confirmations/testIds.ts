/**
 * Holds the test ids that components set and tests look up, so that both sides take a string from
 * one place. The ids are grouped by the part of the screen they belong to, and a key such as
 * `CONTAINER` recurs in several groups with a different value in each. Most are fixed strings;
 * where a list of choices is drawn, a function builds the id from the choice. `as const` keeps
 * each fixed value as a literal type and makes the objects read-only for the compiler.
 */
export const ConfirmationSelectorsIDs = {
  CONTAINER: 'confirmation',
  APPROVAL_MODAL: 'approval-modal',
  TEMPLATE_MODAL: 'template-confirmation-modal',
  FLOW_LOADER: 'approval-flow-loader',
  LOADER: 'confirmation-loader',
  TITLE: 'confirmation-title',
  CONFIRM_BUTTON: 'confirm-button',
  READ_ON_BUTTON: 'confirm-read-on',
  CANCEL_BUTTON: 'cancel-button',
  ACCEPT_LOSS_CHECKBOX: 'accept-loss-checkbox',
  SECURITY_CHECK: 'confirmation-security-check',
  REPLACED_NOTICE: 'confirmation-replaced-notice',
  FAILURE: 'confirmation-failure',
  FAILURE_CLOSE_BUTTON: 'confirmation-failure-close-button',
} as const;

/**
 * Each value ends in `-info`, which keeps it apart from the row ids below. Typed data of versions
 * 3 and 4 shares one id.
 */
export const ConfirmationInfoComponentIDs = {
  APPROVE: 'approve-info',
  CONTRACT_INTERACTION: 'contract-interaction-info',
  CONTRACT_DEPLOYMENT: 'contract-deployment-info',
  PERSONAL_SIGN: 'personal-sign-info',
  SIGN_TYPED_DATA_V1: 'sign-typed-data-v1-info',
  SIGN_TYPED_DATA_V3V4: 'sign-typed-data-v3v4-info',
  KUSD_CLAIM: 'kusd-claim-info',
  STAKING_CLAIM: 'staking-claim-info',
  STAKING_DEPOSIT: 'staking-deposit-info',
  STAKING_WITHDRAWAL: 'staking-withdrawal-info',
  SWITCH_ACCOUNT_TYPE: 'switch-account-type-info',
  TRANSACTION_BATCH: 'transaction-batch-info',
  TRANSFER: 'transfer-info',
  QR_INFO: 'qr-info',
} as const;

export const ConfirmationRowComponentIDs = {
  ACCOUNT_NETWORK: 'account-network-row',
  ADVANCED_DETAILS: 'advanced-details-row',
  ALLOWANCE: 'allowance-figure',
  AMOUNT: 'amount-row',
  APPROVAL: 'approval-row',
  FROM: 'from-row',
  GAS_FEES_DETAILS: 'gas-fees-details-row',
  HERO: 'hero-row',
  HERO_AMOUNT: 'hero-amount',
  MESSAGE: 'message-section',
  NETWORK: 'network-row',
  ORIGIN: 'origin-row',
  PAID_BY_NEMBRA: 'paid-by-nembra',
  RECIPIENT: 'recipient-row',
  SIMULATION_DETAILS: 'simulation-details',
  TOTAL: 'total-row',
} as const;

export const ApproveComponentIDs = {
  SPENDING_CAP_VALUE: 'spending-cap-value',
  EDIT_SPENDING_CAP_BUTTON: 'edit-spending-cap-button',
  EDIT_SPENDING_CAP_MODAL: 'edit-spending-cap-modal',
  SPENDING_CAP_INPUT: 'spending-cap-input',
  SAVE_SPENDING_CAP_BUTTON: 'save-spending-cap-button',
} as const;

export const GasFeeModalSelectorsIDs = {
  EDIT_BUTTON: 'edit-fee-button',
  CONTAINER: 'gas-fee-modal',
  // The prefixes differ between this and `input`, so a level and a field of the same name still
  // get separate ids: 'high' gives `gas-option-high` here and `gas-input-high` there.
  option: (level: string) => `gas-option-${level}`,
  input: (field: string) => `gas-input-${field}`,
  SAVE_BUTTON: 'gas-save-button',
} as const;

export const GasFeeTokenSelectorsIDs = {
  BUTTON: 'gas-fee-token-button',
  MODAL: 'gas-fee-token-modal',
  // The symbol goes in unchanged, so a test has to use the same case: 'KUSD' gives
  // `gas-fee-token-KUSD`.
  option: (symbol: string) => `gas-fee-token-${symbol}`,
} as const;

export const SmartTransactionStatusSelectorsIDs = {
  CONTAINER: 'smart-transaction-status',
  CLOSE_BUTTON: 'smart-transaction-status-close-button',
} as const;

/**
 * The tests take the presence of `CONTAINER` as the sign that an alert has stopped a confirmation,
 * so it belongs on the sheet itself and not on a part that is always drawn.
 */
export const AlertModalSelectorsIDs = {
  BANNER: 'confirmation-alert-banner',
  BLOCKING_MESSAGE: 'blocking-alert-message',
  CONTAINER: 'alert-modal',
  ALERT_MODAL_CHECKBOX: 'alert-modal-checkbox',
  GOT_IT_BUTTON: 'alert-modal-got-it-button',
  CONFIRM_ALERT_CHECKBOX: 'confirm-alert-checkbox',
  CONFIRM_ALERT_BUTTON: 'confirm-alert-confirm-button',
} as const;

export const BlockaidAlertContentTestIds = { REPORT_ISSUE_BUTTON: 'blockaid-alert-report-issue-button' } as const;

export const AccountTypeUpgradeAlertTestIds = {
  LEARN_MORE_BUTTON: 'account-type-upgrade-alert-learn-more-button',
} as const;

export const ScamQuestionnaireSelectorsIDs = {
  QUESTION: 'scam-questionnaire',
  WARNING: 'scam-questionnaire-warning',
  // The narrow type limits this to `scam-questionnaire-yes` and `scam-questionnaire-no`, so an
  // answer cannot take the id of one of the buttons.
  answer: (answer: 'yes' | 'no') => `scam-questionnaire-${answer}`,
  NEXT_BUTTON: 'scam-questionnaire-next',
  STOP_BUTTON: 'scam-questionnaire-stop',
  SUPPORT_BUTTON: 'scam-questionnaire-support',
  CONTINUE_BUTTON: 'scam-questionnaire-continue',
} as const;
