/**
 * Test ids for the announcement page, the sheet and its button.
 */
export const VornAnnouncementsSelectorsIDs = {
  SCREEN: 'vorn-announcements-screen',
  SHEET: 'vorn-announcements-sheet',
  NEXT: 'vorn-announcements-next',
} as const;
