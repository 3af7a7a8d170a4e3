export const transactionDetailsTexts = {} as const;
