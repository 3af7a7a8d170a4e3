export const aboutTexts = {
  title: 'About Vornel',
  description: 'Version, terms of use, your opinion',
  app_name: 'Vornel',
  version: 'Version {{version}} ({{build}})',
  rate: 'Rate Vornel',
  terms: 'Terms of use',
  request_feature: 'Request a feature',
} as const;
