export const resetPasswordTexts = {} as const;
