export const FeatureFlagOverrideSelectorsIDs = {
  CONTAINER: 'feature-flag-override',
  BACK_BUTTON: 'feature-flag-override-back-button',
  ROW: 'feature-flag-override-settings',
  CLEAR_BUTTON: 'feature-flag-override-clear',
  SEARCH: 'feature-flag-override-search',
  VALUE_INPUT: 'feature-flag-override-value',
  SAVE_BUTTON: 'feature-flag-override-save',
  getRow: (name: string) => `feature-flag-${name}`,
  getEdit: (name: string) => `feature-flag-edit-${name}`,
} as const;
