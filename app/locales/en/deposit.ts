export const depositTexts = {} as const;
