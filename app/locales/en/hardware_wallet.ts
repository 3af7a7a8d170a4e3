export const hardwareWalletTexts = {} as const;
