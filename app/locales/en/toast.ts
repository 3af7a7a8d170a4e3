export const toastTexts = {
  network_added: 'was added',
  network_removed: 'was removed',
  now_active: 'is now active.',
} as const;
