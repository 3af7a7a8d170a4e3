export const moneyTexts = {} as const;
