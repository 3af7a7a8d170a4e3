export const SuccessErrorSheetSelectorsIDs = {
  CONTAINER: 'success-error-sheet',
  PRIMARY_BUTTON: 'success-error-sheet-primary-button',
  SECONDARY_BUTTON: 'success-error-sheet-secondary-button',
} as const;

export const TooltipSheetSelectorsIDs = { CONTAINER: 'tooltip-sheet' } as const;

export const GlobalAlertSelectorsIDs = { CONTAINER: 'global-alert' } as const;
