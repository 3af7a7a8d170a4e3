export const ACCOUNT_SELECTOR_TEST_IDS = {
  PILL: 'account-selector-pill',
  MODAL: 'account-selector-modal',
  BOTTOM_SHEET: 'account-selector-bottom-sheet',
  SKELETON: 'account-selector-skeleton',
} as const;

export const MULTICHAIN_ACCOUNT_SELECTOR_LIST_TESTID = 'multichain-account-selector-list';
export const MULTICHAIN_ACCOUNT_SELECTOR_SEARCH_INPUT_TESTID = 'multichain-account-selector-search-input';
export const MULTICHAIN_ACCOUNT_SELECTOR_LOADING_TESTID = 'multichain-account-selector-loading';
export const MULTICHAIN_ACCOUNT_SELECTOR_EMPTY_STATE_TESTID = 'multichain-account-selector-empty-state';

export const AccountCellIds = {
  CONTAINER: 'multichain-account-cell-container',
  SELECT: 'multichain-account-cell-select',
  AVATAR: 'multichain-account-cell-avatar',
  ADDRESS: 'multichain-account-cell-address',
  COPY_ADDRESS: 'multichain-account-cell-copy-address',
  BALANCE: 'multichain-account-cell-balance',
  MENU: 'multichain-account-cell-menu',
  CHECK_ICON: 'multichain-account-cell-check-icon',
} as const;

export const ACCOUNT_LIST_CELL_TEST_IDS = {
  /** Followed by the group's id. */
  ACCOUNT_LIST_CELL: 'account-list-cell-checkbox-',
  ACCOUNT_LIST_CELL_CHECKBOX_ICON_TEST_ID: 'account-list-cell-checkbox-icon',
} as const;

export const EXTERNAL_ACCOUNT_CELL_TEST_IDS = {
  CONTAINER: 'external-account-cell-touchable',
  NETWORK_AVATAR: 'network-avatar-image',
} as const;

export const AccountListBottomSheetSelectorsIDs = {
  ACCOUNT_LIST_ID: 'account-list',
  ACCOUNT_LIST_ADD_BUTTON_ID: 'account-list-add-account-button',
  CREATE_ACCOUNT: 'create-account',
} as const;

export const MULTICHAIN_ACCOUNT_ACTIONS_ADDRESSES = 'multichain-account-actions-addresses';

export const AddressListIds = { GO_BACK: 'address-list-go-back' } as const;
export const MULTICHAIN_ADDRESS_ROWS_LIST_TEST_ID = 'multichain-address-rows-list';
export const MULTICHAIN_ADDRESS_ROWS_LIST_SEARCH_TEST_ID = 'multichain-address-rows-list-search';
export const MULTICHAIN_ADDRESS_ROWS_LIST_EMPTY_MESSAGE_TEST_ID = 'multichain-address-rows-list-empty-message';

export const ShareAddressQRIds = {
  OTHER_NETWORK_BUTTON: 'share-address-qr-other-network-button',
  SHARE_ADDRESS_QR_COPY_BUTTON: 'share-address-qr-copy-button',
  GO_BACK: 'share-address-qr-go-back',
} as const;

export const ShareAddressIds = {
  SHARE_ADDRESS_CONTAINER: 'share-address-container',
  SHARE_ADDRESS_QR_CODE: 'share-address-qr-code',
  SHARE_ADDRESS_ACCOUNT_ADDRESS: 'share-address-account-address',
  SHARE_ADDRESS_VIEW_ON_EXPLORER_BUTTON: 'share-address-view-on-explorer-button',
  SHARE_ADDRESS_COPY_BUTTON: 'qr-account-display-copy-button',
} as const;

export const AddressSelectorSelectors = {
  ACCOUNT_PICKER_DROPDOWN: 'address-selector-account-picker-dropdown',
} as const;

export const AccountDetailsIds = {
  ACCOUNT_DETAILS_CONTAINER: 'account-details-container',
  ACCOUNT_NAME_LINK: 'account-details-account-name-link',
  NETWORKS_LINK: 'account-details-networks-link',
  ACCOUNT_ADDRESS_LINK: 'account-details-account-address-link',
  WALLET_NAME_LINK: 'account-details-wallet-name-link',
  SECRET_RECOVERY_PHRASE_LINK: 'account-details-secret-recovery-phrase-link',
  PRIVATE_KEYS_LINK: 'account-details-private-keys-link',
  SMART_ACCOUNT_LINK: 'account-details-smart-account-link',
  BACK_BUTTON: 'account-details-back-button',
  REMOVE_ACCOUNT_BUTTON: 'remove-account-button',
  ACCOUNT_GROUP_DETAILS_AVATAR: 'account-group-details-avatar',
} as const;

export const WalletDetailsIds = {
  WALLET_DETAILS_CONTAINER: 'wallet-details-container',
  BACK_BUTTON: 'wallet-details-back-button',
  WALLET_NAME: 'wallet-details-wallet-name',
  WALLET_BALANCE: 'wallet-details-balance',
  REVEAL_SRP_BUTTON: 'wallet-details-reveal-srp-button',
  ACCOUNTS_LIST: 'wallet-details-accounts-list',
  ACCOUNT_ITEM: 'wallet-details-account-item',
  ADD_ACCOUNT_BUTTON: 'wallet-details-add-account-button',
  REMOVE_WALLET_BUTTON: 'wallet-details-remove-wallet-button',
} as const;

export const PrivateKeyListIds = {
  GO_BACK: 'private-key-list-go-back',
  PASSWORD_TITLE: 'password-title',
  BANNER: 'banner',
  PASSWORD_INPUT: 'password-input',
  PASSWORD_ERROR: 'password-error',
  CONTINUE_BUTTON: 'continue-button',
  CANCEL_BUTTON: 'cancel-button',
  LIST: 'list',
  COPY_TO_CLIPBOARD_BUTTON: 'multichain-address-row-copy-button',
  SHOW_BUTTON: 'private-key-list-show-button',
  PRIVATE_KEY: 'private-key-list-key',
} as const;

export const EditAccountNameIds = {
  EDIT_ACCOUNT_NAME_CONTAINER: 'edit-account-name-container',
  ACCOUNT_NAME_INPUT: 'edit-account-name-input',
  SAVE_BUTTON: 'edit-account-name-save-button',
  BACK_BUTTON: 'edit-multichain-account-name-back-button',
} as const;

export const MultichainDeleteAccountSelectors = {
  DELETE_ACCOUNT_CONTAINER: 'delete-account-container',
  DELETE_ACCOUNT_WARNING_TITLE: 'delete-account-warning-title',
  DELETE_ACCOUNT_WARNING_DESCRIPTION: 'delete-account-warning-description',
  DELETE_ACCOUNT_CANCEL_BUTTON: 'delete-account-cancel-button',
  DELETE_ACCOUNT_REMOVE_BUTTON: 'delete-account-remove-button',
} as const;

export const AccountActionsBottomSheetSelectorsIDs = {
  EDIT_ACCOUNT: 'edit-account-action',
  VIEW_ETHERSCAN: 'view-etherscan-action',
  SHARE_ADDRESS: 'share-address-action',
  SHOW_PRIVATE_KEY: 'show-private-key-action',
  SHOW_SECRET_RECOVERY_PHRASE: 'show-secret-recovery-phrase-action',
  SWITCH_TO_SMART_ACCOUNT: 'switch_to_smart_account',
  MULTICHAIN_EDIT_NAME: 'multichain-account-actions-edit-name',
  MULTICHAIN_ACCOUNT_DETAILS: 'multichain-account-actions-account-details',
} as const;

export const AddWalletTestIds = {
  OPEN_BUTTON: 'add-wallet-button',
  SCREEN: 'add-wallet-screen',
  BACK_BUTTON: 'add-wallet-back-button',
  IMPORT_WALLET_BUTTON: 'add-account-srp-account',
  IMPORT_ACCOUNT_BUTTON: 'add-account-import-account',
  CONNECT_HARDWARE_BUTTON: 'add-wallet-connect-hardware-button',
  LINK_NEMBRA_EXTENSION_BUTTON: 'add-wallet-link-nembra-extension-button',
} as const;

export const ImportAccountFromPrivateKeyIDs = {
  CONTAINER: 'import-account-screen',
  PRIVATE_KEY_INPUT_BOX: 'input-private-key',
  IMPORT_BUTTON: 'import-button',
  CLOSE_BUTTON: 'close-button-on-account-screen',
} as const;

export const SuccessImportAccountIDs = {
  CONTAINER: 'import-success-screen',
  CLOSE_BUTTON: 'import-close-button',
} as const;

export const ImportSRPIDs = {
  CONTAINER: 'import-srp-screen',
  IMPORT_BUTTON: 'import-button',
  BACK: 'back-button-on-input-screen',
  PASTE_BUTTON: 'paste-button',
  SRP_ID_INPUT: 'srp-id-input',
  /** Followed by a dash and the word's index. */
  SRP_INPUT_WORD_NUMBER: 'srp-input-word',
  SRP_ERROR: 'srp-error',
  SEED_PHRASE_INPUT_ID: 'seed-phrase-input',
  QR_CODE_BUTTON: 'qr-code-button',
  SCREEN_TITLE_ID: 'import-srp-screen-title',
} as const;

export const SmartAccountIds = {
  SMART_ACCOUNT_CONTAINER: 'smart-account-container',
  SMART_ACCOUNT_SWITCH: 'smart-account-switch',
} as const;

export const SMART_ACCOUNT_MODAL_TEST_IDS = {
  CONTAINER: 'smart-account-content',
  SAFE_AREA: 'smart-account-safe-area',
} as const;

export const SMART_ACCOUNT_NETWORK_LIST_TEST_IDS = {
  NETWORK_FLAT_LIST: 'network-flat-list',
} as const;

export const SwitchAccountModalSelectorIDs = {
  SMART_ACCOUNT_BACK_BUTTON: 'smart-account-back-button',
  SMART_ACCOUNT_LINK: 'smart-account-link',
  /** Followed by a dash and the network's name. */
  SWITCH_ACCOUNT_BUTTON: 'switch_account_button',
} as const;

export const MULTICHAIN_ACCOUNTS_INTRO_MODAL_TEST_IDS = {
  MODAL: 'multichain-accounts-intro-modal',
  TITLE: 'multichain-accounts-intro-modal-title',
  CLOSE_BUTTON: 'multichain-accounts-intro-modal-close-button',
  IMAGE_PLACEHOLDER: 'multichain-accounts-intro-modal-image-placeholder',
  SECTION_1_TITLE: 'multichain-accounts-intro-modal-section-1-title',
  SECTION_1_DESCRIPTION: 'multichain-accounts-intro-modal-section-1-description',
  SECTION_2_TITLE: 'multichain-accounts-intro-modal-section-2-title',
  SECTION_2_DESCRIPTION: 'multichain-accounts-intro-modal-section-2-description',
  VIEW_ACCOUNTS_BUTTON: 'multichain-accounts-intro-modal-view-accounts-button',
  LEARN_MORE_BUTTON: 'multichain-accounts-intro-modal-learn-more-button',
} as const;

export const LEARN_MORE_BOTTOM_SHEET_TEST_IDS = {
  BOTTOM_SHEET: 'bottom-sheet',
  TITLE: 'learn-more-title',
  BACK_BUTTON: 'learn-more-back-button',
  CLOSE_BUTTON: 'learn-more-close-button',
  DESCRIPTION: 'learn-more-description',
  CHECKBOX: 'learn-more-checkbox',
  CHECKBOX_LABEL: 'learn-more-checkbox-label',
  CONFIRM_BUTTON: 'learn-more-confirm-button',
} as const;
