/**
 * Gathers the test IDs of the Moxel interface, grouped by the screen or dialog that carries them.
 * Components put them in `testID` props, so changing a string here also changes what tests must
 * look for. The strings do not always mirror their keys: `OUTCOME` is 'moxel-install-flow', for
 * example. `as const` makes each group readonly with literal types.
 */
export const MoxelInstallSelectorsIDs = {
  CONNECTION_REQUEST: 'moxel-install-connection-request',
  PERMISSIONS_REQUEST: 'moxel-install-connection-permissions-request',
  OUTCOME: 'moxel-install-flow',
  CONNECT: 'moxel-install-connect',
  CANCEL: 'moxel-install-cancel',
  APPROVE: 'moxel-install-connection-permissions-request-approve',
  OK: 'moxel-install-ok',
} as const;

export const MoxelAccountNameSelectorsIDs = {
  CONTAINER: 'moxel-account-custom-name-approval',
  INPUT: 'moxel-account-custom-name-approval-input',
  CANCEL: 'moxel-account-custom-name-approval-cancel-button',
  ADD_ACCOUNT: 'moxel-account-custom-name-approval-add-account-button',
} as const;

export const MoxelDialogSelectorsIDs = {
  CONTAINER: 'moxel-dialog',
  CANCEL: 'moxel-dialog-cancel',
  CONFIRM: 'moxel-dialog-confirm',
} as const;

/**
 * `ELEMENT` and the `PERMISSION_` entries repeat on every row of their lists, so a query for one
 * of them can match several views.
 */
export const MoxelsSettingsSelectorsIDs = {
  LIST_HEADER: 'moxels-settings-list-header',
  LIST_BACK: 'moxels-settings-list-back-button',
  ELEMENT: 'moxel-element',
  HEADER: 'moxel-settings-header',
  BACK: 'moxel-settings-back-button',
  SCROLL: 'moxel-settings-scrollview',
  REMOVE: 'moxel-settings-remove-button',
  CELL: 'moxel-details-cell',
  SWITCH: 'moxel-details-switch',
  INSTALL_ORIGIN: 'moxel-details-install-origin',
  INSTALL_DATE: 'moxel-details-install-date',
  VERSION: 'moxel-version-badge',
  VERSION_VALUE: 'moxel-version-badge-value',
  DESCRIPTION_TITLE: 'moxel-description-title',
  DESCRIPTION: 'moxel-description',
  PERMISSIONS: 'moxel-permissions',
  PERMISSION_CELL: 'moxel-permission-cell',
  PERMISSION_TITLE: 'moxel-permissions-title',
  PERMISSION_DATE: 'moxel-permissions-date',
} as const;

/**
 * `ACCOUNT` and `ACCOUNT_BUTTON` occur once per listed address; the other IDs here occur once per
 * sheet.
 */
export const KeyringMoxelRemovalSelectorsIDs = {
  CONTAINER: 'keyring-moxel-removal-warning',
  INPUT: 'keyring-moxel-removal-warning-text-input',
  CONTINUE: 'keyring-moxel-removal-warning-continue',
  CANCEL: 'keyring-moxel-removal-warning-cancel',
  ACCOUNT: 'keyring-account-list-item',
  ACCOUNT_BUTTON: 'keyring-account-list-item-button',
} as const;

export const MoxelInsightsSelectorsIDs = { INSIGHT: 'moxel-insight' } as const;
export const MoxelPageSelectorsIDs = { CONTAINER: 'moxel-page', BACK: 'moxel-page-back-button' } as const;
