export default {
  error: "This code can't be used here",
  logout_to_import_seed: 'It holds a recovery phrase. A phrase is imported when you set up or add a wallet.',
  all_addresses: 'Addresses by network',
  your_address: 'Your address',
} as const;
