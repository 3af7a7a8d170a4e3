export const deeplinkTexts = {} as const;
