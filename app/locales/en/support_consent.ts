export const supportConsentTexts = {
  title: 'May support know this?',
  description:
    'The version of your app and the ID of your profile help to find out what went wrong. They tell nothing of your accounts or your money.',
  share: 'Send them along',
  decline: 'Open support without them',
} as const;
