export const backupAndSyncTexts = {} as const;
