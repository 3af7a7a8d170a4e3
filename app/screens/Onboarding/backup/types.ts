/** Without either flag, this is the first backup of a new wallet. */
export type BackupParams = {
  /** The key under which the previous screen handed over the phrase. */
  seedPhraseKey?: string;
  /** A later backup, opened from a reminder. */
  backupFlow?: boolean;
  /** A later backup, opened from the menu or the settings. */
  settingsBackup?: boolean;
};
