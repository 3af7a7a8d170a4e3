export const collectibleTexts = {} as const;
