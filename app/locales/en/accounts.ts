export default {
  imported: 'Imported',
  ledger: 'Ledger',
  moxel_account_tag: 'Moxel',
  qr_hardware: 'QR hardware',
  srp_index: 'Recovery phrase {{index}}',
} as const;
