export { restoredFromBackupSheet } from './restoredFromBackupSheet';
export { useSocialBackupWatch } from './useSocialBackupWatch';
