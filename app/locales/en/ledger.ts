export const ledgerTexts = {} as const;
