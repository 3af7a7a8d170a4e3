export const rampsOrderDetailsTexts = {} as const;
