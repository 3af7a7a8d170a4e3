export const privatePointsTexts = {} as const;
