export const bannerTexts = {} as const;
