export const yieldTexts = {} as const;
