export const developerTexts = {
  gallery_title: 'Component gallery',
  gallery_description: 'For developers: every component in every state',
} as const;
