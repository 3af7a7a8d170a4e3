export const ConnectAccountBottomSheetSelectorsIDs = {
  CONTAINER: 'connect-account-modal',
  SELECT_MULTI_BUTTON: 'multiconnect-connect-button',
  CONNECT_BUTTON: 'connect-button',
  CANCEL_BUTTON: 'cancel-button',
  SELECT_ALL_BUTTON: 'select-all-button',
} as const;

export const AccountConnectMaliciousWarningSelectorsIDs = {
  CONTAINER: 'account-connect-malicious-warning',
  CONNECT_ANYWAY_BUTTON: 'connect-anyway-button',
  CLOSE_BUTTON: 'malicious-warning-close-button',
  WARNING_TITLE: 'malicious-warning-title',
  WARNING_URL: 'malicious-warning-url',
  WARNING_BOX: 'malicious-warning-box',
} as const;

export const NetworkConnectMultiSelectorSelectorsIDs = {
  UPDATE_CHAIN_PERMISSIONS: 'multiconnect-connect-network-button',
  BACK_BUTTON: 'sheet-header-back-button',
  CONTAINER: 'network-connect-multi-selector-container',
} as const;

export const NetworkNonPemittedBottomSheetSelectorsIDs = {
  ADD_THIS_NETWORK_BUTTON: 'add-this-network-button',
  CHOOSE_FROM_PERMITTED_NETWORKS_BUTTON: 'choose-from-permitted-networks-button',
  EDIT_PERMISSIONS_BUTTON: 'edit-permissions-button',
} as const;

export const PermittedNetworksInfoSheetTestIds = {
  CONTAINER: 'permitted-networks-info-sheet',
  DESCRIPTION_CONTAINER: 'description-container',
  GOT_IT_BUTTON: 'got-it-button',
} as const;

export const AccountApprovalSelectorsIDs = {
  getOtpOption: (index: number) => `account-approval-otp-option-${index}`,
} as const;

export const ConnectedAppsSelectorsIDs = {
  CONTAINER: 'connected-apps',
  BACK_BUTTON: 'connected-apps-back-button',
  APP: 'connected-app',
  DISCONNECT_BUTTON: 'connected-app-disconnect',
} as const;

export const ConnectedSitesSelectorsIDs = {
  CONTAINER: 'connected-sites',
  BACK_BUTTON: 'connected-sites-back-button',
  SITE: 'connected-site',
} as const;
