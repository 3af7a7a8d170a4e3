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
  /** The group's id follows. */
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
  SHARE_ADDRESS_QR_COPY_BUTTON: 'share-address-qr-copy-button',
  GO_BACK: 'share-address-qr-go-back',
} as const;
