export { useAutoSignIn, useAutoSignOut, useSignIn, useSignOut } from './session';
export { useAccountSyncing, useContactSyncing, useShouldDispatchAccountSyncing } from './syncing';
export { useBackupAndSync } from './useBackupAndSync';
export { type BackupAndSyncToggleOptions, useBackupAndSyncToggle } from './useBackupAndSyncToggle';
export { useProfileWatch } from './useProfileWatch';
