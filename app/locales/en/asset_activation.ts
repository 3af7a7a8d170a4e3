export const assetActivationTexts = {
  inactive: 'Inactive',
  explanation:
    'This account can receive {{symbol}} once the token has been activated. Until then payments in {{symbol}} are refused.',
  activate: 'Activate {{symbol}}',
  activating: 'Activating…',
  spendable: 'You can send {{spendable}}. The network keeps the rest for the account to stay open.',
  failed_title: 'Nothing was changed',
  failed: 'The Stellar network does not answer. Try again in a moment.',
} as const;
