export const navigationTexts = {
  close: 'Close',
} as const;
