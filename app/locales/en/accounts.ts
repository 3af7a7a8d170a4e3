export const accountsTexts = {
  accounts_connected: 'accounts connected',
  connect: 'Connect',
  connect_multiple_accounts: 'Choose accounts',
  imported: 'Imported',
  ledger: 'Ledger',
  moxel_account_tag: 'Moxel',
  permissions: 'Permissions',
  qr_hardware: 'QR hardware',
  select_all: 'Select all',
  srp_index: 'Recovery phrase {{index}}',
  remove_account_alert_cancel_btn: 'Cancel',
  remove_account_alert_remove_btn: 'Remove',
} as const;
