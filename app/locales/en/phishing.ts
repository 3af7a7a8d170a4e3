export const phishingTexts = {} as const;
