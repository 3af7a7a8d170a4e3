export default {
  details: 'Account details',
  rename: 'Rename',
  share_address: 'Share address',
  show_private_key: 'Show private key',
} as const;
