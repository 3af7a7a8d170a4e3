export const backupAndSyncTexts = {
  title: 'Backup and sync',
  description: 'Accounts and contacts on your other phones',
  enable: {
    title: 'Backup and sync',
    description:
      'Whoever restores your recovery phrase finds the same accounts, names and contacts there. All of it is encrypted on this phone: nobody else can read it.',
  },
  manageWhatYouSync: {
    title: 'What is synced',
    description: 'What you turn off stays on this phone.',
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
