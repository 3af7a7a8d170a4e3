/*
 * Holds the ids by which onboarding's screens, sheets and modals can be found from outside,
 * grouped by where they appear. The groups are plain constants, and the password step is the one
 * place where they build on each other: a base set is spread into the versions for creating and
 * for importing a wallet. The values are matched as exact text, so a changed value also has to
 * change wherever it is written out.
 */
import { InviterFieldSelectorsIDs } from '~/components/UI/VornRegistration/testIds';
import { en } from '~/locales/en';

/**
 * The container's value starts with 'onboarding-screen' while the others start with
 * 'wallet-setup-screen', so a search by one prefix does not find the whole group.
 */
export const OnboardingSelectorIDs = {
  CONTAINER_ID: 'onboarding-screen',
  NEW_WALLET_BUTTON: 'wallet-setup-screen-create-new-wallet-button-id',
  EXISTING_WALLET_BUTTON: 'wallet-setup-screen-have-an-existing-wallet-button-id',
  SCREEN_TITLE: 'wallet-setup-screen-title-id',
  SCREEN_DESCRIPTION: 'wallet-setup-screen-description-id',
} as const;

/**
 * Holds a text shown to the user and not an id, so it depends on the English wording.
 */
export const OnboardingSelectorText = {
  // A getter, so the English texts are asked for when the property is read and not when this
  // module is loaded.
  get SUCCESSFUL_WALLET_RESET() {
    return en.onboarding().your_wallet;
  },
};

/**
 * Has no 'as const' on purpose of its type: the values count as string, which lets another set
 * with the same keys but different values fit PasswordStepIDs.
 */
const PASSWORD_STEP_IDS = {
  TITLE_ID: 'create-password-screen-title-id',
  DESCRIPTION_ID: 'create-password-screen-description-id',
  CONTAINER_ID: 'create-password-screen',
  NEW_PASSWORD_INPUT_ID: 'create-password-first-input-field',
  CONFIRM_PASSWORD_INPUT_ID: 'create-password-second-input-field',
  CONFIRM_PASSWORD_CHECK_ICON_ID: 'create-password-match-icon',
  I_UNDERSTAND_CHECKBOX_ID: 'password-understand-box',
  SUBMIT_BUTTON_ID: 'submit-button',
  CHECKBOX_TEXT_ID: 'checkbox-text',
  MARKETING_CHECKBOX_ID: 'create-password-marketing-box',
  MARKETING_TEXT_ID: 'create-password-marketing-text',
  LEARN_MORE_LINK_ID: 'learn-more-link',
  PASSWORD_STRENGTH_ID: 'password-strength',
  NEW_PASSWORD_SHOW_ICON_ID: 'new-password-show-hide-id',
  CONFIRM_PASSWORD_SHOW_ICON_ID: 'confirm-password-show-hide-id',
  DEVICE_SWITCH_ID: 'create-password-device-switch',
  BACK_BUTTON_ID: 'create-password-back-button',
};
/**
 * Derived from the base set, so a key added there is at once required of each object declared with
 * this type.
 */
export type PasswordStepIDs = typeof PASSWORD_STEP_IDS;

/**
 * Later spreads win, so an inviter id with the same key as a password id would replace it. The two
 * ids at the end are specific to this group.
 */
export const ChoosePasswordSelectorsIDs = {
  ...PASSWORD_STEP_IDS,
  ...InviterFieldSelectorsIDs,
  INVITER_SUBMIT_BUTTON_ID: 'inviter-submit-button',
  INVITER_SKIP_BUTTON_ID: 'inviter-skip-button',
} as const;

/**
 * Some keys, such as SUBMIT_BUTTON_ID and BACK_BUTTON_ID, deliberately match the base set's keys
 * and replace its values in ImportPasswordStepIDs below. Renaming one here would bring back the
 * 'create-password' or shared value there without a type error.
 */
export const ImportFromSeedSelectorsIDs = {
  CONTAINER_ID: 'import-from-seed-screen',
  SCREEN_TITLE_ID: 'import-from-seed-screen-title-id',
  PASSWORD_STRENGTH_ID: 'import-from-seed-screen-seed-password-strength-id',
  CONFIRM_PASSWORD_CHECK_ICON_ID: 'import-from-seed-screen-seed-password-match-icon-id',
  SUBMIT_BUTTON_ID: 'import-from-seed-screen-submit-button-id',
  NEW_PASSWORD_VISIBILITY_ID: 'import-from-seed-screen-new-password-visibility-id',
  CONFIRM_PASSWORD_VISIBILITY_ID: 'import-from-seed-screen-confirm-password-visibility-id',
  BACK_BUTTON_ID: 'import-from-seed-screen-back-button-id',
  QR_CODE_BUTTON_ID: 'import-from-seed-screen-qr-code-button-id',
  PASTE_BUTTON_ID: 'import-from-seed-screen-paste-button-id',
  LEARN_MORE_LINK_ID: 'import-from-seed-screen-learn-more-link-id',
  CONTINUE_BUTTON_ID: 'import-from-seed-screen-continue-button-id',
  CHECKBOX_TEXT_ID: 'import-from-seed-screen-checkbox-text-id',
  WHAT_IS_SEEDPHRASE_LINK_ID: 'import-from-seed-screen-seedphrase-link-id',
  IMPORT_FROM_EXTENSION_LINK_ID: 'import-from-seed-screen-import-from-extension-link-id',
} as const;

/**
 * Gives the import flow the shape of the password step. The order matters: CONTAINER_ID becomes
 * 'import-from-seed-screen' because the import set is spread second, while TITLE_ID keeps
 * 'create-password-screen-title-id' because the import set calls its title SCREEN_TITLE_ID. The
 * two icons have other key names there too, so they are assigned by hand. Ids known only to the
 * import set, such as QR_CODE_BUTTON_ID, are not visible through the declared type.
 */
export const ImportPasswordStepIDs: PasswordStepIDs = {
  ...PASSWORD_STEP_IDS,
  ...ImportFromSeedSelectorsIDs,
  NEW_PASSWORD_SHOW_ICON_ID: ImportFromSeedSelectorsIDs.NEW_PASSWORD_VISIBILITY_ID,
  CONFIRM_PASSWORD_SHOW_ICON_ID: ImportFromSeedSelectorsIDs.CONFIRM_PASSWORD_VISIBILITY_ID,
};

/**
 * Several values are general, and 'submit-button' is also the base value of the password step, so
 * a search by it has to be limited to the right screen. WORD_ITEM_MISSING and WORD_ITEM_USED are
 * separate ids and not suffixes added to WORD_ITEM, whose value has another beginning.
 */
export const ManualBackUpStepsSelectorsIDs = {
  PROTECT_CONTAINER: 'protect-your-account-screen',
  START_BUTTON: 'protect-your-account-start-button',
  SHOW_WORDS_BUTTON: 'protect-your-account-show-words-button',
  STEP_1_CONTAINER: 'manual_backup_step_1-screen',
  STEP_2_CONTAINER: 'manual_backup_step_2-screen',
  REMIND_ME_LATER_BUTTON: 'remind-me-later-button',
  SUBMIT_BUTTON: 'submit-button',
  VIEW_BUTTON: 'view-button',
  CONTINUE_BUTTON: 'manual-backup-step-continue-button',
  DONE_BUTTON: 'manual-backup-step-done-button',
  CONFIRM_PASSWORD_INPUT: 'private-credential-password-input-field',
  GRID_ITEM: 'grid-item',
  BACK_BUTTON: 'back-button',
  WORD_ITEM: 'manual-backup-step-1-word',
  BLUR_BUTTON: 'blur-button',
  MISSING_WORDS: 'missing-words',
  WORD_ITEM_MISSING: 'word-item-missing',
  WORD_ITEM_USED: 'word-item-used',
  SEEDPHRASE_LINK: 'seedphrase-link',
  GRID_ITEM_EMPTY: 'grid-item-empty',
} as const;

/**
 * Skipping has an id for each platform, with different values, so a shared test has to choose by
 * platform. Capitals count: 'Skip-button' is not found as 'skip-button'.
 */
export const SkipAccountSecurityModalSelectorsIDs = {
  ANDROID_SKIP_BACKUP_BUTTON_ID: 'skip-backup-text',
  iOS_SKIP_BACKUP_BUTTON_ID: 'skip-backup-check',
  CONTAINER: 'skip-backup-modal',
  SKIP_BUTTON: 'Skip-button',
  CANCEL_BUTTON: 'Cancel-Skip',
} as const;

/**
 * The keys do not always mirror the values: COLLAPSED_WALLET_MODAL stands for 'backup-alert', so a
 * search through the code for one form misses the other.
 */
export const ProtectWalletModalSelectorsIDs = {
  CONTAINER: 'protect-wallet-modal',
  REMIND_ME_LATER_BUTTON: 'notification-remind-later-button',
  COLLAPSED_WALLET_MODAL: 'backup-alert',
  CONFIRM_BUTTON: 'confirm-button',
  LEARN_MORE_BUTTON: 'learn-more-button',
} as const;

export const TermsOfUseModalSelectorsIDs = {
  SCROLL_ARROW_BUTTON: 'terms-of-use-scroll-end-arrow-button-id',
  ACCEPT_BUTTON: 'terms-of-use-accept-button-id',
  CHECKBOX: 'terms-of-use-checkbox',
  CONTAINER: 'terms-of-use-screen-id',
  WEBVIEW: 'terms-of-use-webview-id',
  CLOSE_BUTTON: 'terms-of-use-close-button-id',
} as const;

export const OptinMetricsSelectorsIDs = {
  CONTAINER: 'optin-metrics-screen',
  AGREE_BUTTON: 'optin-metrics-agree-button',
  DECLINE_BUTTON: 'optin-metrics-decline-button',
} as const;

/**
 * Not each of these is on the screen at all times: the default settings button is left out after
 * SETTINGS_BACKUP, and the referral summary appears only once a profile is there.
 */
export const OnboardingSuccessSelectorIDs = {
  CONTAINER_ID: 'onboarding-success-screen',
  DONE_BUTTON: 'onboarding-success-done-button',
  MANAGE_DEFAULT_SETTINGS_BUTTON: 'onboarding-success-manage-default-settings-button',
  LEARN_MORE_LINK_ID: 'onboarding-success-learn-more-link',
  VORN_REFERRAL_SUMMARY: 'onboarding-success-vorn-referral-summary',
} as const;

export const WalletCreationErrorSelectorsIDs = {
  CONTAINER: 'wallet-creation-error-screen',
  RETRY_BUTTON: 'wallet-creation-error-retry-button',
  REPORT_BUTTON: 'wallet-creation-error-report-button',
} as const;

/**
 * The login buttons have one id per provider, so a new provider needs its own entry here.
 */
export const OnboardingSheetSelectorIDs = {
  CONTAINER_ID: 'onboarding-sheet',
  GOOGLE_LOGIN_BUTTON: 'onboarding-sheet-google-login-button-id',
  APPLE_LOGIN_BUTTON: 'onboarding-sheet-apple-login-button-id',
  TELEGRAM_LOGIN_BUTTON: 'onboarding-sheet-telegram-login-button-id',
  IMPORT_SEED_BUTTON: 'onboarding-sheet-import-seed-button-id',
} as const;

/**
 * Covers two outcomes, found and not found, with separate containers, titles and buttons. Even the
 * button for a different method has two ids, so a test can tell which outcome it is looking at.
 */
export const AccountStatusSelectorIDs = {
  ACCOUNT_FOUND_CONTAINER: 'account-status-found-container-id',
  ACCOUNT_FOUND_TITLE: 'account-status-found-title-id',
  ACCOUNT_FOUND_LOGIN_BUTTON: 'account-status-found-login-button-id',
  ACCOUNT_FOUND_DIFFERENT_METHOD_BUTTON: 'account-status-found-different-method-button-id',
  ACCOUNT_NOT_FOUND_CONTAINER: 'account-status-not-found-container-id',
  ACCOUNT_NOT_FOUND_TITLE: 'account-status-not-found-title-id',
  ACCOUNT_NOT_FOUND_CREATE_BUTTON: 'account-status-not-found-create-button-id',
  ACCOUNT_NOT_FOUND_DIFFERENT_METHOD_BUTTON: 'account-status-not-found-different-method-button-id',
} as const;
