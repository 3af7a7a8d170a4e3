export const whatsHappeningTexts = {} as const;
