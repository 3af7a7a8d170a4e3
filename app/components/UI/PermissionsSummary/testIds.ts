export const PermissionSummaryBottomSheetSelectorsIDs = {
  CONTAINER: 'permission-summary-container',
  NETWORK_PERMISSIONS_CONTAINER: 'permission-network-permissions-container',
  ACCOUNT_PERMISSION_CONTAINER: 'permission-summary-account-text',
} as const;

export const PermissionsSummarySelectorsIDs = {
  ACCOUNTS_TAB: 'accounts-tab',
  PERMISSIONS_TAB: 'permissions-tab',
} as const;

export const ConnectedAccountsSelectorsIDs = {
  CONNECT_ACCOUNTS_BUTTON: 'connect-accounts-buttons',
  NETWORK_PICKER: 'accounts-connected-network-picker',
  DISCONNECT_ALL_BUTTON: 'accounts-connected-revoke-button',
  CONTAINER: 'accounts-connected-modal-container',
  DISCONNECT: 'disconnect',
  NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON: 'navigate_to_edit_accounts_permissions_button',
  NAVIGATE_TO_EDIT_NETWORKS_PERMISSIONS_BUTTON: 'navigate_to_edit_networks_permissions_button',
  SELECT_ALL_NETWORKS_BUTTON: 'select_all',
  ACCOUNT_LIST_BOTTOM_SHEET: 'account-list-bottom-sheet',
} as const;
