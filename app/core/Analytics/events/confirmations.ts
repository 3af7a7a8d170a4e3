/**
 * Names the event for a viewed confirmation screen.
 */
export const confirmationsEvents = {
  CONFIRMATION_SCREEN_VIEWED: 'Confirmation Screen Viewed',
} as const;
