export const spamFilterTexts = {} as const;
