export const NotificationPreferencesSelectorsIDs = {
  CONTAINER: 'notification-preferences-view-container',
  BACK_BUTTON: 'notification-preferences-view-back-button',
  GLOBAL_TOGGLE: 'notification-preferences-view-global-toggle',
  PREFERENCES_LOADING: 'notification-preferences-view-preferences-loading',
  THRESHOLD_OPTION: (value: number) => `notification-preferences-view-threshold-${value}`,
  TRADERS_SECTION: 'notification-preferences-view-traders-section',
  TRADERS_EMPTY: 'notification-preferences-view-traders-empty',
  TRADERS_ERROR: 'notification-preferences-view-traders-error',
  TRADERS_LOADING: 'notification-preferences-view-traders-loading',
  TRADER_TOGGLE: (id: string) => `notification-preferences-view-trader-toggle-${id}`,
  TRADER_ROW: (id: string) => `notification-preferences-view-trader-row-${id}`,
  TRADER_PRESS: (id: string) => `notification-preferences-view-trader-press-${id}`,
} as const;
