export const assetActivationTexts = {} as const;
