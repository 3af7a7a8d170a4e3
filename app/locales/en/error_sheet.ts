export const errorSheetTexts = {} as const;
