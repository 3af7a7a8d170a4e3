/** With neither of the two flags, the backup is that of a wallet which has just been made. */
export type BackupParams = {
  /** Under which the screen before has handed the phrase over. */
  seedPhraseKey?: string;
  /** A later backup, from a reminder. */
  backupFlow?: boolean;
  /** A later backup, from the menu or the settings. */
  settingsBackup?: boolean;
};
