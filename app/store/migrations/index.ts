export { bringStoredStateUpToDate, MIGRATION_ERROR_HAPPENED } from './bringStoredStateUpToDate';
export { version } from './version';
