export const swapsTexts = {} as const;
