/** The form in which state is stored now. A new install starts with it. */
export const MIGRATION_VERSION = 149;

/** The file that a migration leaves when it fails. While it is there, the app starts with a word about it. */
export const MIGRATION_ERROR_HAPPENED = 'migrationErrorHappened';
