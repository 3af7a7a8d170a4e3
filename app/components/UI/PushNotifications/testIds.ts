export const NewUserSheetSelectorsIDs = {
  CONTAINER: 'push-notification-new-user-sheet',
  TITLE: 'push-notification-new-user-sheet-title',
  BODY: 'push-notification-new-user-sheet-body',
  BUTTON_YES: 'push-notification-new-user-sheet-button-yes',
  BUTTON_NOT_NOW: 'push-notification-new-user-sheet-button-not-now',
} as const;

export const ExistingUserSheetSelectorsIDs = {
  CONTAINER: 'push-notification-existing-user-sheet',
  TITLE: 'push-notification-existing-user-sheet-title',
  BODY: 'push-notification-existing-user-sheet-body',
  BUTTON_YES: 'push-notification-existing-user-sheet-button-yes',
  BUTTON_NOT_NOW: 'push-notification-existing-user-sheet-button-not-now',
} as const;

export const PushNudgeSheetSelectorsIDs = {
  CONTAINER: 'push-notification-nudge-sheet',
  BUTTON_TURN_ON: 'push-notification-nudge-sheet-button-turn-on',
} as const;
