export const browserTexts = {} as const;
