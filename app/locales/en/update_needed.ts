export const updateNeededTexts = {
  title: 'Update Vornel to go on',
  description:
    'This version is too old to be used safely. Your wallet stays on this phone, and is there again after the update.',
  update: 'Update',
} as const;
