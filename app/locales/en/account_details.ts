export default {
  address: 'Address',
  name: 'Name',
  recovery_phrase: 'Recovery phrase',
  wallet: 'Wallet',
} as const;
