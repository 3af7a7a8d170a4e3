export const earnTexts = {} as const;
