export const accountActionsTexts = {
  details: 'Account details',
  rename: 'Rename',
  share_address: 'Share address',
  show_private_key: 'Show private key',
  show_recovery_phrase: 'Show recovery phrase',
} as const;
