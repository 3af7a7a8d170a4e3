export const bridgeTexts = {} as const;
