export const toastTexts = {
  accounts_permissions_updated: 'Permissions updated',
  disconnected: '{{site}} disconnected',
  network_added: 'was added',
  network_removed: 'was removed',
  permissions_updated: 'Permissions updated',
  now_active: 'is now active.',
} as const;
