export { MIGRATION_ERROR_HAPPENED } from '../persistence';
export { bringStoredStateUpToDate } from './bringStoredStateUpToDate';
export { version } from './version';
