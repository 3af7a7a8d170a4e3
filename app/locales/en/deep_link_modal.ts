export const deepLinkModalTexts = {} as const;
