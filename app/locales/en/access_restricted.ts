export const accessRestrictedTexts = {
  title: 'Not available for this account',
  description:
    'A legal check keeps this account from trading here. Your money is safe, and you can still send it. If you think this is a mistake, ask us.',
  contact_support: 'Contact support',
} as const;
