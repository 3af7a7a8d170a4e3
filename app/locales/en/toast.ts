export const toastTexts = {
  network_added: 'was added',
  network_removed: 'was removed',
  permissions_updated: 'Permissions updated',
  now_active: 'is now active.',
} as const;
