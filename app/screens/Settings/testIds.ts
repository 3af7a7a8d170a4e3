export const SettingsViewSelectorsIDs = {
  SETTINGS_SCROLL_ID: 'settings-scroll',
  SETTINGS_HEADER: 'settings-header',
  BACK_BUTTON: 'settings-back-button',
  GENERAL: 'general-settings',
  SECURITY: 'security-settings',
  ADVANCED: 'advanced-settings',
  CONTACTS: 'contacts-settings',
  ON_RAMP: 'on-ramp-settings',
  EXPERIMENTAL: 'experimental-settings',
  ABOUT_NEMBRA: 'about-nembra-settings',
  REQUEST: 'request-settings',
  CONTACT: 'contact-settings',
  LOCK: 'lock-settings',
  NOTIFICATIONS: 'notifications-settings',
  PERMISSIONS: 'permissions',
  BACKUP_AND_SYNC: 'backup-and-sync-settings',
  MOXELS: 'moxels',
  REGION: 'region-settings',
  ADD_DEVICE: 'add-device-settings',
} as const;

export const GeneralSettingsSelectorsIDs = {
  CONTAINER: 'general-settings-page',
  BACK_BUTTON: 'general-settings-back-button',
  CURRENCY: 'currency-section',
  LANGUAGE: 'language-section',
} as const;

export const AdvancedViewSelectorsIDs = {
  CONTAINER: 'advanced-settings',
  BACK_BUTTON: 'advanced-settings-back-button',
  ADVANCED_SETTINGS_SCROLLVIEW: 'advanced-settings-scrollview',
  SMART_TRANSACTIONS_TOGGLE: 'smart-transactions-toggle',
  SHOW_HEX_DATA: 'show-hex-data',
  TOKEN_DETECTION_TOGGLE: 'token-detection-toggle',
  SHOW_FIAT_ON_TESTNETS: 'show-fiat-on-testnets',
  RESET_ACCOUNT_CONFIRM_BUTTON: 'reset-account-confirm-button',
  DISMISS_SMART_ACCOUNT_UPDATE: 'dismiss_smart_account_update',
} as const;

export const FiatOnTestnetsBottomSheetSelectorsIDs = {
  CANCEL_BUTTON: 'cancel-button',
  CONTINUE_BUTTON: 'continue-button',
} as const;

export const SecurityPrivacyViewSelectorsIDs = {
  SDK_SECTION: 'sdk-section',
  SECURITY_SETTINGS_SCROLL: 'security-settings-scrollview',
  BACK_BUTTON: 'security-settings-back-button',
  AUTO_LOCK_SECTION: 'auto-lock-section',
  CONFIRM_WITH_DEVICE_BUTTON: 'confirm-with-device-button',
  CHANGE_PASSWORD_ROW: 'change-password-row',
  CURRENT_PASSWORD_INPUT: 'change-password-current-input',
  CURRENT_PASSWORD_WARNING: 'change-password-current-warning',
  CONFIRM_CURRENT_BUTTON: 'change-password-confirm-current',
  DEVICE_SECURITY_TOGGLE: 'device-security-toggle',
  LOGIN_OPTIONS_PASSWORD_INPUT: 'login-options-password-input',
  LOGIN_OPTIONS_CONFIRM_BUTTON: 'login-options-confirm-button',
  PASSKEY_SECTION: 'passkey-section',
  PASSKEY_TOGGLE: 'passkey-toggle',
  PASSKEY_PASSWORD_INPUT: 'passkey-password-input',
  PASSKEY_CONFIRM_BUTTON: 'passkey-confirm-button',
  REMEMBER_ME_TOGGLE: 'turn-on-remember-me',
  REMEMBER_ME_PASSWORD_INPUT: 'remember-me-password-input',
  REMEMBER_ME_CONFIRM_BUTTON: 'remember-me-confirm-button',
  BASIC_FUNCTIONALITY_TOGGLE: 'basic-functionality-switch',
  BASIC_FUNCTIONALITY_CONFIRM_BUTTON: 'basic-functionality-confirm-button',
  SECURITY_ALERTS_TOGGLE: 'security-alerts-toggle',
  USE_SAFE_CHAINS_LIST_VALIDATION: 'use-chains-list-validation',
  DISPLAY_SAFE_CHAINS_LIST_VALIDATION: 'display-use-safe-list-validation',
  BATCH_BALANCE_REQUESTS_SECTION: 'batch-balance-requests-section',
  SECURITY_PRIVACY_MULTI_ACCOUNT_BALANCES_TOGGLE_ID: 'security-settings-multi-account-balances-switch',
  NFT_DISPLAY_MEDIA_TOGGLE: 'display-nft-toggle',
  NFT_DETECTION_TOGGLE: 'nft-opensea-autodetect-mode-section',
  KESTLYTICS_SWITCH: 'kestlytics-switch',
  DATA_COLLECTION_SWITCH: 'data-collection-switch',
  KEST_LYTICS_SECTION: 'kestlytics-section',
  KEST_LYTICS_DATA_MARKETING_SECTION: 'kestlytics-data-marketing-section',
  DELETE_METRICS_BUTTON: 'delete-metrics-button',
  CLEAR_PRIVACY_SECTION: 'clear-privacy-section',
  CLEAR_PRIVACY_DATA_BUTTON: 'clear-privacy-data-button',
  PROTECT_YOUR_WALLET: 'protect-your-wallet',
  SHOW_PRIVATE_KEY: 'show-private-key',
  DELETE_WALLET_BUTTON: 'security-settings-delete-wallet-buttons',
  LINK_QUESTION_SWITCH: 'link-question-switch',
  TOP_TRADERS_SECTION: 'top-traders-section',
  SHOW_ACCOUNT_ON_LEADERBOARD_TOGGLE: 'show-account-on-leaderboard-toggle',
  IPFS_GATEWAY_SECTION: 'IPFS_GATEWAY_SECTION',
  IPFS_GATEWAY_SELECTED: 'ipfs-gateway-selected',
} as const;

export const BackupAndSyncSettingsSelectorsIDs = {
  SAFE_AREA: 'backup-and-sync-settings-safe-area',
  HEADER: 'backup-and-sync-settings-header',
} as const;

export const BACKUP_AND_SYNC_TOGGLE_TEST_IDS = { TOGGLE: 'toggle-backupAndSync' } as const;

export const BACKUP_AND_SYNC_FEATURES_TOGGLES_TEST_IDS = {
  TOGGLE_ACCOUNT_SYNCING: 'toggle-accountSyncing',
  TOGGLE_CONTACT_SYNCING: 'toggle-contactSyncing',
} as const;

export const BACKUP_AND_SYNC_CONFIRM_TEST_IDS = { CONFIRM: 'confirm-turn-on-backup-and-sync' } as const;

export const AboutNembraSelectorsIDs = {
  CONTAINER: 'app-settings-screen',
  BACK_BUTTON: 'about-nembra-back-button',
  VERSION: 'about-nembra-version',
  RATE: 'about-nembra-rate',
  TERMS: 'about-nembra-terms',
  UPDATE_BUTTON: 'about-nembra-update-button',
  UPDATE_STATUS: 'about-nembra-update-status',
} as const;

export const DataCollectionBottomSheetSelectorsIDs = {
  ICON_WARNING: 'data-collection-modal-icon-warning',
  ACCEPT_BUTTON: 'data-collection-modal-accept-button',
} as const;

export const ClearPrivacyModalSelectorsIDs = { CONTAINER: 'privacy-modal-container' } as const;

export const ExperimentalSelectorsIDs = {
  CONTAINER: 'wallet-connect-sessions-screen',
  EXPERIMENTAL_SETTINGS_BACK_BUTTON: 'experimental-settings-back-button',
  WALLET_CONNECT_SESSIONS_HEADER: 'wallet-connect-sessions-header',
  EXPORT_BUTTON: 'experimental-settings-export',
} as const;
