export const socialLeaderboardTexts = {} as const;
