export const accountsTexts = {
  imported: 'Imported',
  ledger: 'Ledger',
  moxel_account_tag: 'Moxel',
  qr_hardware: 'QR hardware',
  srp_index: 'Recovery phrase {{index}}',
  remove_account_alert_cancel_btn: 'Cancel',
  remove_account_alert_remove_btn: 'Remove',
} as const;
