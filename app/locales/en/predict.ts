export const predictTexts = {} as const;
