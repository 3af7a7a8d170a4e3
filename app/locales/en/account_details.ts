export const accountDetailsTexts = {
  address: 'Address',
  name: 'Name',
  recovery_phrase: 'Recovery phrase',
  wallet: 'Wallet',
  account_copied_to_clipboard: 'Address copied',
} as const;
