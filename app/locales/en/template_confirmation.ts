export const templateConfirmationTexts = {
  ok: 'OK',
  cancel: 'Cancel',
} as const;
