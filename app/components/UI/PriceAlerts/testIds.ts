export const PriceAlertSelectorsIDs = {
  BELL: 'price-alert-bell',
  CREATE_SCREEN: 'create-price-alert',
  SAVE: 'create-price-alert-save',
  MANAGE_SCREEN: 'manage-price-alerts',
  NEW: 'manage-price-alerts-new',
  ALERT: (id: string) => `price-alert-${id}`,
  TOGGLE: (id: string) => `price-alert-${id}-toggle`,
  DELETE: (id: string) => `price-alert-${id}-delete`,
} as const;
