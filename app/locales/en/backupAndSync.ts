export const backupAndSyncTexts = {
  title: 'Backup and sync',
  description: 'Accounts and contacts on your other phones',
  enable: {
    title: 'Sync with your other phones',
    description:
      'Restore your recovery phrase on another phone, and your accounts, their names and your contacts are there. They are encrypted before they leave this phone, so only you can read them.',
  },
  manageWhatYouSync: {
    title: 'What is synced',
    description: 'Changes to what you turn off stay on this phone.',
  },
  accounts: 'Accounts',
  accounts_description: 'Which you have, their names, and which are pinned or hidden.',
  contacts: 'Contacts',
  contacts_description: 'Names, addresses and notes.',
  updating: 'Signing in…',
  failed: "Backup and sync couldn't be changed. Check your connection and try again.",
  confirm_title: 'Turn on backup and sync',
  confirm_description:
    'It needs basic functionality, which is off. Turning it on also gets prices, token details and fee estimates from our services, which then see your IP address.',
  confirm_button: 'Turn on both',
} as const;
