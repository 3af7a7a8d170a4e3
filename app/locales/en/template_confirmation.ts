export const templateConfirmationTexts = {
  ok: 'OK',
  cancel: 'Cancel',
  label: 'Result',
  loading: 'One moment',
  success: 'Done',
  error: "This didn't work",
} as const;
