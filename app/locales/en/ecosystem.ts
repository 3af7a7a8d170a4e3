export const ecosystemTexts = {} as const;
