export const UpdateNeededSelectorsIDs = {
  CONTAINER: 'update-needed',
  UPDATE_BUTTON: 'update-needed-update-button',
} as const;
