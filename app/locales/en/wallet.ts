export default {
  all_addresses: 'Addresses by network',
  your_address: 'Your address',
} as const;
