export const bridgeTransactionDetailsTexts = {} as const;
