export const UpdateNeededSelectorsIDs = {
  CONTAINER: 'update-needed',
  UPDATE_BUTTON: 'update-needed-update-button',
} as const;

export const OTAUpdatesModalSelectorsIDs = {
  RESTART_BUTTON: 'ota-updates-restart-button',
} as const;
