export const settingsEvents = {
  ANALYTICS_PREFERENCE_SELECTED: 'Analytics Preference Selected',
  BASIC_FUNCTIONALITY_DISABLED: 'Basic Functionality Disabled',
  BASIC_FUNCTIONALITY_ENABLED: 'Basic Functionality Enabled',
  CURRENCY_CHANGED: 'Currency Changed',
  PROFILE_ACTIVITY_UPDATED: 'Profile Activity Updated',
  SETTINGS_UPDATED: 'Settings Updated',
} as const;
