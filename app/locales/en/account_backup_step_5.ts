export const accountBackupStep5Texts = {} as const;
