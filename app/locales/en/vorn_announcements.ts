export const vornAnnouncementsTexts = {} as const;
