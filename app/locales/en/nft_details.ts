export const nftDetailsTexts = {} as const;
