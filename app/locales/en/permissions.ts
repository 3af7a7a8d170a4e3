export const permissionsTexts = {} as const;
